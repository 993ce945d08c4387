/*
 * Gives an editor its format status and the actions on its sheet, each of which looks the sheet up
 * when it is called and does nothing, or answers with empty contents, while there is none.
 */
import { shallowRef, type ShallowRef } from 'vue'
import { usePictures } from '../upload/pictures'
import type { Status } from './formats'
import { uploading } from './pasting'
import type { Writing } from './writing'

/** What an editor hands over when it is saved. */
export interface Contents {
  html: string
  text: string
  isPublic?: true
}

interface Area {
  writing: Writing | undefined
}

/** What both editors do with their sheet. */
export const useEditor = (area: Readonly<ShallowRef<Area | null>>) => {
  // Shallow, so only replacing the whole object updates the toolbar, not setting a key in it.
  const status = shallowRef<Status>({})
  const pick = usePictures()
  const writing = () => area.value?.writing

  const insertPicture = (src: string) => writing()?.insertImage(src)

  const insertPictures = async () => {
    await pick({ count: 9, title: uploading, take: ({ url }) => insertPicture(url) })
    // Waits until the picking and uploading is over.
    writing()?.blur()
  }

  const getContents = (): Contents => writing()?.getContents() ?? { html: '', text: '' }

  return { status, writing, insertPicture, insertPictures, getContents }
}
