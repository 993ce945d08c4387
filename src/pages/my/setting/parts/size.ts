/**
 * Writes byte counts in binary megabytes or gigabytes with two decimals.
 */
const MEGABYTE = 1024 ** 2
const GIGABYTE = 1024 ** 3

export const formatSize = (bytes: number) =>
  bytes < GIGABYTE ? `${(bytes / MEGABYTE).toFixed(2)}MB` : `${(bytes / GIGABYTE).toFixed(2)}GB`
