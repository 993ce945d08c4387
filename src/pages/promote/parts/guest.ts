import { ref } from 'vue'
import type { Token } from '@contracts/login'
import type { UserInfo } from '@contracts/user'
import { loginApi } from '@/api/loginApi'
import { env } from '@/common/config'
import { storedToken } from '@/common/session'
import { onShow, showToast, useTimers } from '@/runtime'
import { finishSignIn } from '@/store/signIn'
import { getUserInfo } from '@/store/state'

/** Whoever has followed an invitation: signed in, they are led on. */
export const useGuest = (leadOn: () => unknown) => {
  const { after } = useTimers()
  const user = ref<UserInfo>()
  const isSigningIn = ref(false)

  const look = () => {
    user.value = getUserInfo() || undefined
  }
  look()
  onShow(look)

  const enter = async ({ token }: Token) => {
    await finishSignIn({ from: 'login', token })
    look()
    isSigningIn.value = false
    await showToast('登录成功')
    after(500, leadOn)
  }

  /** With what WeChat's own page has sent along; who is signed in already stays it. */
  const enterFromWeixin = async (authCode: string, inviteCode: string) => {
    if (!storedToken()) await enter(await loginApi.setWxWebLogin({ authCode, inviteCode, appId: env.wechatAppId }))
  }

  return { user, isSigningIn, enter, enterFromWeixin }
}
