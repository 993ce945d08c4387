/**
 * Settings are fixed when the app is built. The development ones serve the local server only;
 * the production build takes each from a variable `VITE_…` of its environment.
 */
const given = import.meta.env

/** Whether this build runs against the local server: its notices and the gallery page exist only then. */
export const isLocal = import.meta.env.VITE_ENVIRONMENT !== 'build'

const setting = (name: string, local: string) => (isLocal ? local : (given[`VITE_${name}`] ?? ''))

export const env = {
  'CHANNEL-ID': setting('CHANNEL_ID', '10001'),
  'Secret-Key': setting('SECRET_KEY', 'localdevelopmentsecretlocaldevelopmentsecretlocaldevelopment0001'),
  rongkey: setting('RONG_KEY', 'localrongkey1'),
  /** Empty: requests go to the page's own origin. */
  url: setting('API_URL', ''),
  SQL: isLocal ? 'dev' : '',

  uploadImageUrl: setting('UPLOAD_URL', '/local/oss/'),
  OSSAccessKeyId: setting('UPLOAD_KEY_ID', 'localaccesskeyid00000001'),
  AccessKeySecret: setting('UPLOAD_KEY_SECRET', 'localaccesskeysecret0000000001'),
  uploadTimeoutHours: 8_760_000,

  mapWebUrl: setting('MAP_WEB_URL', '/local/map'),
  mapWebKey: setting('MAP_WEB_KEY', 'localmapkey'),
  mapTiles: setting('MAP_TILES', '/local/map/tiles/{z}/{x}/{y}'),
  /** Opens the map app, where one is installed, or its web page. */
  mapAppUrl: 'https://uri.amap.com/marker',
  linkInfoUrl: setting('LINK_INFO_URL', '/local/link-info'),
  imUrl: setting('IM_URL', '/local/im'),
  imFileUrl: setting('IM_FILE_URL', '/local/im/files'),
  wechatAuthorizeUrl: setting('WECHAT_AUTHORIZE_URL', '/local/wechat/authorize'),
  wechatAppId: setting('WECHAT_APP_ID', 'localwechatapp'),
  miniProgramId: setting('MINI_PROGRAM_ID', 'localminiprogram'),
  webRoot: setting('WEB_ROOT', ''),
  crashUrl: setting('CRASH_URL', '/local/crash'),
  /** Update packages must be signed with the private half of this key. */
  updateKey: setting('UPDATE_KEY', 'MFkwEwYHKoZIzj0CAQYIKoZIzj0DAQcDQgAEg5SjbBHiAKa8eDCklh+mrQrhcinQOYrb5I8XRnaFmxsms003gJu0Rw6i8G4gx1iDvNvfXhlkyiDjO0xzu2/nTw=='),
  appVersion: '2.2.8',

  /** Who runs the service; the legal documents and the about page name them. */
  operator: setting('OPERATOR', 'Velmora（本地演示）'),
  operatorAddress: setting('OPERATOR_ADDRESS', '本地演示环境，无注册地址'),
  privacyPhone: setting('PRIVACY_PHONE', '13800000001'),
  contactEmail: setting('CONTACT_EMAIL', 'hello@velmora.example'),
  officialQQ: setting('OFFICIAL_QQ', '10000001'),
} as const
