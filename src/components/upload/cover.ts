import { ref } from 'vue'
import { reportFault } from '@/common/faults'
import { uploadPicture, type Resource } from '@/common/pickers'
import { releaseFile } from '@/platform/files'

/** The one picture of a form, uploaded while the person goes on writing. Until it is there, and where that fails, the former one stays. */
export const useCover = (take: (picture: Resource) => void) => {
  const isUploading = ref(false)
  let upload = Promise.resolve(true)
  let latest = 0

  const doUpload = (path: string) => {
    const own = ++latest
    isUploading.value = true
    upload = uploadPicture(path)
      .then(
        (picture) => {
          if (own === latest) take(picture)
          return true
        },
        // The upload has told of its failure.
        (error: unknown) => {
          reportFault(error)
          return false
        },
      )
      .finally(() => {
        releaseFile(path)
        if (own === latest) isUploading.value = false
      })
  }

  /** For saving: waits for a picture still on its way, and answers whether it has come. */
  const isReady = async () => !isUploading.value || upload
  return { isUploading, doUpload, isReady }
}
