/*
 * Reads sign-up questions and answers out of untyped request values and brings them into a fixed
 * shape. Both come as JSON text holding a list, so they share one parser, and answers are matched
 * to questions by name.
 */
import { MOST_QUESTIONS, type FormItem, type SignUpForm } from '@contracts/form'
import { longest } from '@contracts/lengths'
import { refuse } from './refusal'
import { list, needed, record, text } from './values'

const listed = (given: unknown) => {
  try {
    // Empty or absent text counts as an empty list; broken JSON ends in the refusal below.
    return list(JSON.parse(text(given) || '[]')).map(record)
  } catch {
    return refuse('报名表单格式不正确')
  }
}

/** The questions of a sign-up form, which come as JSON text. */
export const questionsIn = (given: unknown): FormItem[] => {
  const items = listed(given)
  if (items.length > MOST_QUESTIONS) refuse(`表单选项不能超过${MOST_QUESTIONS}个`)
  return items.map(({ name, tips, type, required }) => ({
    name: needed(name, '报名表单格式不正确', 50),
    tips: text(tips, 200),
    type: type === 'platform' ? 'platform' : 'custom',
    required: text(required) === '1' ? '1' : '0',
  }))
}

/** What somebody answered when signing up, as it is kept; refused where something is missing that `questions` ask for. */
export const answersIn = (given: unknown, questions?: FormItem[]): SignUpForm => {
  const form = record(given)
  const answers = listed(form.formItem).map(({ name, value }) => ({ name: text(name, 50), value: text(value, longest.formAnswer) }))
  const [realName, phone, email, weixin] = ['realName', 'phone', 'email', 'weixin'].map((name) => text(form[name], 100))
  // Without `questions` nothing is demanded, and missing fields are kept as `text` returns them.
  if (questions) {
    if (!realName!.trim()) refuse('请填写您的姓名')
    if (!phone!.trim()) refuse('请填写您的手机')
    for (const { name, required } of questions) {
      // Blanks alone don't count as an answer. `required` is text, so '0' has to become a number
      // to be falsy.
      const isAnswered = answers.some((answer) => answer.name === name && answer.value.trim())
      if (Number(required) && !isAnswered) refuse(`请填写${name}`)
    }
  }
  return { realName: realName!, phone: phone!, email: email!, weixin: weixin!, formItem: JSON.stringify(answers) }
}
