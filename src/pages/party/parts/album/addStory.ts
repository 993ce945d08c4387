import type { Id } from '@contracts/common'
import { partyDetailApi } from '@/api/partyDetailApi'
import { askSource } from '@/common/pickers'
import { useFilm } from '@/components/upload/film'
import { usePictureList } from '@/components/upload/pictureList'
import { mayPick } from '@/components/upload/pictures'

/** Lets a member of the party add to its album. Both resolve with whether something was added. */
export const useAddStory = (getPartyId: () => Id) => {
  const photos = usePictureList(5)
  const pickFilm = useFilm()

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
    const resourceList = await pickFilm(source)
    if (!resourceList) return false
    await partyDetailApi.setStoryCreate({ partyId: getPartyId(), type: 'video', resourceList })
    return true
  }

  return { addPhotos, addVideo }
}
