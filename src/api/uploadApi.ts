/*
 * Binds the upload request and the check of an image by its address.
 */
import { post, type Unfixed } from './calls'

export const uploadApi = {
  uploadFile: post<Unfixed, unknown>('/api/upload/oss'),
  setCheckImage: post<{ url: string }>('/api/upload/check'),
}
