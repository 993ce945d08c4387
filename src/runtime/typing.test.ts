// @vitest-environment jsdom
import { defineComponent, h, ref, vModelText, withDirectives } from 'vue'
import { expect, it } from 'vitest'
import { typedPhone, typedPrice, typedWhole } from '@/common/utils'
import { mounted } from '@/components/mounted'
import { vTakes } from './typing'

/** A field that takes so much, and what its page knows of it. */
const fieldOf = async (clean: (text: string) => string, longest: string) => {
  const model = ref('')
  const Field = defineComponent(() => () => withDirectives(
    h('input', { 'onUpdate:modelValue': (text: string) => (model.value = text) }),
    [[vModelText, model.value], [vTakes, clean, longest]],
  ))
  const { find } = await mounted(Field)
  const field = find<HTMLInputElement>('input')!
  const press = (key: string) => {
    const event = new InputEvent('beforeinput', { inputType: 'insertText', data: key, cancelable: true })
    if (!field.dispatchEvent(event)) return
    field.value = key === '<' ? field.value.slice(0, -1) : field.value + key
    field.dispatchEvent(new InputEvent('input', { inputType: 'insertText', data: key }))
  }
  return { model, type: (text: string) => [...text].forEach(press), leave: () => field.dispatchEvent(new Event('blur')) }
}

it.each([
  [typedPrice, '1,234.50', '1234.50'],
  [typedPrice, '1,234,567', '1234567'],
  [typedPrice, '1,2345', '12345'],
  [typedPrice, '12，5', '12.5'],
  [typedPrice, '12．5', '12.5'],
  [typedPrice, '12..5', '12.5'],
  [typedPrice, '12.345', '12.34'],
  [typedPrice, '12345678', '1234567'],
  [typedWhole, '12.5', '12'],
  [typedWhole, '12,5', '12'],
  [typedWhole, '.5', '0'],
  [typedWhole, '12.<5', '15'],
  [typedPhone, '+86 1380', '1380'],
])('a text means the same letter by letter as at once', async (clean, typed, kept) => {
  const { model, type } = await fieldOf(clean, '7')
  type(typed)
  expect(model.value).toBe(kept)
})

it('what was left out is forgotten with the field', async () => {
  const { model, type, leave } = await fieldOf(typedWhole, '7')
  type('12.5')
  leave()
  type('0')
  expect(model.value).toBe('120')
})
