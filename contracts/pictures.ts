/**
 * How many dots a picture may have. A file of a few kB can hold enough to keep a phone busy for a minute: the server
 * takes none with more, the app makes larger photos smaller before it sends them, and shows none that come all the same.
 */
export const MOST_DOTS = 40_000_000
