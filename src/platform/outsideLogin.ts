import { showActionSheet } from '@/runtime'

export type Provider = 'weixin' | 'qq'

/** A person as the outside service tells of them; the two services name some fields differently. */
export interface OutsideProfile {
  openId: string
  unionId?: string
  nickName?: string
  nickname?: string
  avatarUrl?: string
  figureurl_qq?: string
}

/** Rejects when the sign-in itself fails. */
export class ProfileError extends Error {}

const read = async (address: string) => {
  const response = await fetch(address)
  if (!response.ok) throw new Error(`status ${response.status}`)
  return response.json() as Promise<unknown>
}

/**
 * Signs in with an outside service and reads the person's profile. Only a phone has these services'
 * apps; here the person chooses one of the local server's sample accounts.
 */
export const signInOutside = async (provider: Provider): Promise<OutsideProfile> => {
  if (import.meta.env.VITE_ENVIRONMENT === 'build') throw new Error('no app to sign in with')
  const answer = (await read(`/local/accounts/${provider}`)) as { data: OutsideProfile[] }
  const accounts = answer.data
  const names = accounts.map((account) => account.nickName ?? account.nickname ?? '')
  const chosen = await new Promise<OutsideProfile | undefined>((resolve, reject) => {
    void showActionSheet(names, () => reject(new Error('given up'))).then((index) => resolve(accounts[index]))
  })
  if (!chosen?.openId) throw new ProfileError('the profile can not be read')
  return chosen
}
