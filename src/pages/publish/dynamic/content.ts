import type { DynamicParam } from '@contracts/dynamic'

/** What each way of writing adds to a publication; where and for whom comes from around it. */
export type Content = Omit<DynamicParam, 'address' | 'latitude' | 'longitude' | 'privacy' | 'communityId' | 'publicShowState'>

export const blank: Omit<Required<Content>, 'categoryName'> = {
  type: 'text',
  title: '',
  content: '',
  contentHtml: '',
  resourceList: [],
  targetId: '',
  targetType: '',
  targetExtra: '',
}

/** A form hands over its content once it is complete; else it has said what is missing. */
export interface Form {
  submit: () => Promise<Content | undefined>
}
