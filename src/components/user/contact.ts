import { copy } from '@/common/copy'

/** Copies a field's value and names the field once that is done. */
export const copyField = (label: string, value?: string) => {
  if (value) void copy(value, `${label}复制成功`)
}
