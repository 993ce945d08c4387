import { readExact } from '@/common/json'
import { isNil } from '@/common/utils'
import { isPhone } from '@/store/state'
import type { FormAnswer, FormDraft, FormItem } from '@contracts/form'

export interface FormRow extends FormItem {
  value: string
}

export const isRequired = ({ required }: FormItem) => Number(required) === 1

export interface Fault {
  /** Position of the field on screen: name, phone, then the rows. */
  field: number
  message: string
}

/** The first field that keeps the form from being handed in. */
export const findFault = ({ realName, phone }: FormDraft, rows: FormRow[]): Fault | undefined => {
  if (isNil(realName)) return { field: 0, message: '请填写您的姓名' }
  if (isNil(phone)) return { field: 1, message: '请填写您的手机' }
  if (!isPhone(phone)) return { field: 1, message: '手机号输入错误' }
  const index = rows.findIndex((row) => isRequired(row) && isNil(row.value))
  return index < 0 ? undefined : { field: index + 2, message: `请填写${rows[index]!.name}` }
}

const isAnswer = (value: unknown): value is FormAnswer =>
  typeof value === 'object' && value !== null && 'name' in value && 'value' in value

/** The answers that say something, from the text in which they were sent or from a list already read. */
export const givenAnswers = (formItem?: string | FormAnswer[]) => {
  const list = typeof formItem === 'string' ? readExact(formItem) : formItem
  return Array.isArray(list) ? list.filter(isAnswer).filter(({ value }) => value !== '' && value !== null) : []
}
