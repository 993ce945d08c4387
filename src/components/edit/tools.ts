/*
 * Describes the toolbar as data and decides which of its buttons are lit. A tool either names a
 * format with the value to apply, or has a `run` that acts on the writing directly; the picture
 * tool has neither. `isLit` compares a tool with the formats in the current status, so tools
 * without a name stay dark.
 */
import { dayjs } from '@/common/utils/calendar'
import type { Status, Value } from './formats'
import type { Icon } from './icons'
import type { Writing } from './writing'

/**
 * A tool with a name but no value, such as bold, needs `any` to light up, because a format that is
 * found never equals undefined.
 */
interface Tool {
  icon: Icon
  label: string
  /** The format it applies, and the value that the format has then. */
  name?: string
  value?: Value
  /** Whether any value of the format lights it. */
  any?: boolean
  /** Never lit. */
  quiet?: boolean
  run?: (writing: Writing) => void
}

/**
 * Read at each tap, so a page left open past midnight inserts the new day. Month and day have no
 * leading zeros.
 */
const today = () => dayjs().format('YYYY/M/D')

/** In the order in which they stand. The picture tool is the editor's own. */
export const tools: Tool[] = [
  { icon: 'bold', label: '加粗', name: 'bold', any: true },
  { icon: 'italic', label: '斜体', name: 'italic', any: true },
  { icon: 'underline', label: '下划线', name: 'underline', any: true },
  { icon: 'strike', label: '删除线', name: 'strike', any: true },
  { icon: 'left', label: '居左', name: 'align', value: 'left' },
  { icon: 'center', label: '居中', name: 'align', value: 'center' },
  { icon: 'right', label: '居右', name: 'align', value: 'right' },
  { icon: 'justify', label: '两端对齐', name: 'align', value: 'justify' },
  { icon: 'lineHeight', label: '行高', name: 'lineHeight', value: '2', any: true },
  { icon: 'letterSpacing', label: '字间距', name: 'letterSpacing', value: '2em', any: true },
  { icon: 'marginTop', label: '段前距', name: 'marginTop', value: '20px', any: true },
  { icon: 'marginBottom', label: '段后距', name: 'marginBottom', value: '20px', any: true },
  { icon: 'remove', label: '清除格式', run: (writing) => writing.removeFormat() },
  { icon: 'font', label: '字体', name: 'fontFamily', value: 'Pacifico', any: true },
  { icon: 'fontSize', label: '字号', name: 'fontSize', value: '24px' },
  { icon: 'color', label: '文字颜色', name: 'color', value: '#0000ff' },
  { icon: 'background', label: '背景颜色', name: 'backgroundColor', value: '#00ff00' },
  { icon: 'date', label: '日期', run: (writing) => writing.insertText(today()) },
  { icon: 'check', label: '待办列表', name: 'list', value: 'check', quiet: true },
  { icon: 'ordered', label: '编号列表', name: 'list', value: 'ordered' },
  { icon: 'bullet', label: '项目列表', name: 'list', value: 'bullet' },
  { icon: 'undo', label: '撤销', run: (writing) => writing.undo() },
  { icon: 'redo', label: '重做', run: (writing) => writing.redo() },
  { icon: 'outdent', label: '减少缩进', name: 'indent', value: '-1', quiet: true },
  { icon: 'indent', label: '增加缩进', name: 'indent', value: '+1', quiet: true },
  { icon: 'divider', label: '分割线', run: (writing) => writing.insertDivider() },
  { icon: 'picture', label: '插入图片' },
  { icon: 'heading', label: '标题', name: 'header', value: 1 },
  { icon: 'sub', label: '下标', name: 'script', value: 'sub' },
  { icon: 'super', label: '上标', name: 'script', value: 'super' },
  { icon: 'clear', label: '清空', run: (writing) => writing.clear() },
  { icon: 'rtl', label: '从右向左', name: 'direction', value: 'rtl' },
]

/**
 * With a line height of 1.5 its tool is lit although it applies 2, because of `any`; a font size
 * of 18px leaves its tool dark, as only 24px matches. The comparison is strict, so the heading
 * needs the number 1, not a string. `quiet` wins over both.
 */
export const isLit = ({ name, value, any, quiet }: Tool, status: Status) => {
  const found = name && status[name]
  return Boolean(found && !quiet && (any || found === value))
}
