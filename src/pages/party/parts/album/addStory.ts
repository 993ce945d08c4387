import type { Id, Resource } from '@contracts/common'
import { partyDetailApi } from '@/api/partyDetailApi'
import { actionUploadVideo, askSource, getName } from '@/common/pickers'
import { uploadImageAwait } from '@/common/upload'
import { usePictureList } from '@/components/upload/pictureList'
import { mayPick } from '@/components/upload/pictures'
import { releaseFile } from '@/platform/files'
import { getImageInfo } from '@/platform/images'
import { extractFrame } from '@/platform/videos'
import { hideLoading } from '@/runtime'
import { toast } from '@/store/state'

const readPoster = async (url: string) => {
  try {
    return await getImageInfo(await extractFrame(url, 0))
  } catch {
    toast('图片信息获取失败')
    return undefined
  }
}

/** The video's first picture, uploaded. */
const uploadPoster = async (url: string): Promise<Resource | undefined> => {
  const name = getName('png')
  const picture = await readPoster(url)
  if (!picture) return undefined
  const { path, width, height } = picture
  try {
    const address = await uploadImageAwait(path, name)
    return address ? { name, scaling: `${width},${height}`, type: 'image', url: address } : undefined
  } finally {
    releaseFile(path)
  }
}

/** Lets a member of the party add to its album. Both resolve with whether something was added. */
export const useAddStory = (getPartyId: () => Id) => {
  const photos = usePictureList(5)

  const addPhotos = async () => {
    if (!(await mayPick())) return false
    const source = await askSource('拍照')
    await photos.pick(source)
    // What went through is added, also where the person doesn't wait for the rest.
    const resourceList = (await photos.finish()) ?? photos.uploaded()
    photos.clear()
    if (!resourceList.length) return false
    await partyDetailApi.setStoryCreate({ partyId: getPartyId(), type: 'image', resourceList })
    return true
  }

  const addVideo = async () => {
    if (!(await mayPick())) return false
    const source = await askSource('拍摄')
    const { name, scaling, url } = await actionUploadVideo({ source })
    try {
      const poster = await uploadPoster(url)
      if (!poster) return false
      const resourceList: Resource[] = [poster, { name, scaling, type: 'video', url }]
      await partyDetailApi.setStoryCreate({ partyId: getPartyId(), type: 'video', resourceList })
      return true
    } finally {
      hideLoading()
    }
  }

  return { addPhotos, addVideo }
}
