/** What the app's development build is set to; both sides must agree. */
export const settings = {
  channelId: '10001',
  secretKey: 'localdevelopmentsecretlocaldevelopmentsecretlocaldevelopment0001',
  accessKeyId: 'localaccesskeyid00000001',
  accessKeySecret: 'localaccesskeysecret0000000001',
  storagePath: '/local/oss/',
  rongKey: 'localrongkey1',
  wechatAppId: 'localwechatapp',
}
