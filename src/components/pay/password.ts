import type { DialogOptions } from '@/common/navigation'

/** What to say after a wrong pay password, by the tries left; nothing while there are plenty. */
export const wrongPassword = (count: number): DialogOptions | undefined => {
  const again = { cancelText: '忘记密码', confirmText: '重新输入' }
  switch (count) {
    case 4:
    case 3:
    case 1:
      return { title: `支付密码输入有误,您还可以输入${count}次`, ...again }
    case 2:
      return { title: '您还可以输入2次,2次错误后您的密码将被锁定30分钟', ...again }
    case 0:
      return {
        title: '支付密码错误已达5次,请点击忘记密码或30分钟后重试',
        cancelText: '返回',
        confirmText: '忘记密码',
      }
  }
}
