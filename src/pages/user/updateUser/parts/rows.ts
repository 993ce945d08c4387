/*
 * Lists the lines of the profile page in order, each tying a shown value to the field that edits
 * it. A type has to be a key of the table in fields.ts.
 */
import type { UserInfo } from '@contracts/user'

interface Row {
  title: string
  /** The field that its editor opens with. */
  type: string
  /**
   * What is displayed may differ from what is edited: sex shows sexDesc, and profession shows
   * professionName.
   */
  value: keyof UserInfo
  prompt: '请填写' | '请选择'
}

export const rows: Row[] = [
  { title: '昵称', type: 'nickname', value: 'nickname', prompt: '请填写' },
  { title: '一句话简介', type: 'textIntroduce', value: 'textIntroduce', prompt: '请填写' },
  { title: '性别', type: 'sex', value: 'sexDesc', prompt: '请选择' },
  { title: '生日', type: 'birthday', value: 'birthday', prompt: '请选择' },
  { title: '行业', type: 'profession', value: 'professionName', prompt: '请选择' },
  { title: '职业', type: 'occupation', value: 'occupation', prompt: '请填写' },
  { title: '情感', type: 'marriage', value: 'marriageDesc', prompt: '请选择' },
  { title: '家乡', type: 'hometown', value: 'hometownName', prompt: '请选择' },
  { title: '所在地', type: 'region', value: 'regionName', prompt: '请选择' },
  { title: '添加大学', type: 'school', value: 'school', prompt: '请填写' },
]
