/** What the app's development build is set to; both sides must agree. */
export const settings = {
  channelId: '10001',
  secretKey: 'localdevelopmentsecretlocaldevelopmentsecretlocaldevelopment0001',
  accessKeyId: 'localaccesskeyid00000001',
  accessKeySecret: 'localaccesskeysecret0000000001',
  storagePath: '/local/oss/',
  rongKey: 'localrongkey1',
  mapKey: 'localmapkey',
  wechatAppId: 'localwechatapp',
  /** Signs the update packages that this server offers; only builds made for it accept them. */
  updateKey:
    'MIGHAgEAMBMGByqGSM49AgEGCCqGSM49AwEHBG0wawIBAQQg1uLqUBYOFEu4P7ep9eO3hSIMDfYCdYqIs1UPo/TwTP+hRANCAASDlKNsEeIAprx4MKSWH6atCuFyKdA5itvkjxdGdoWbGyazTTeAm7RHDqLwbiDHWIO8299eGWTKIOM7THO7b+dP',
}
