import type { Flag, Id } from './common'

/** One question of a sign-up form. */
export interface FormItem {
  name: string
  tips: string
  type: 'platform' | 'custom'
  required: Flag
}

export interface FormAnswer {
  name: string
  value: string
}

/** In one sign-up form. */
export const MOST_QUESTIONS = 50

/** The answers of a sign-up, while they are being filled in. */
export interface FormDraft {
  realName: string
  phone: string
  email: string
  weixin: string
  formItem: FormAnswer[]
}

/** The answers as a join sends them: `formItem` is the JSON text of the answers. */
export interface SignUpForm extends Omit<FormDraft, 'formItem'> {
  formItem: string
}

/** A form that somebody has sent in, as managers read it. */
export interface SubmittedForm extends Partial<SignUpForm> {
  userId: Id
  avatar: string
  realName: string
  phone: string
  textIntroduce?: string
}
