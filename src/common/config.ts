import { localSettings } from './localSettings'

/** Whether this build runs against the local server: its notices and the gallery page exist only then. */
export const isLocal = import.meta.env.VITE_ENVIRONMENT !== 'build'

/** Settings are fixed when the app is built; the production build takes them from its environment. */
const setting = (name: keyof typeof localSettings): string =>
  isLocal ? localSettings[name] : (import.meta.env[`VITE_${name}`] ?? '')

export const env = {
  'CHANNEL-ID': setting('CHANNEL_ID'),
  'Secret-Key': setting('SECRET_KEY'),
  rongkey: setting('RONG_KEY'),
  /** Empty: requests go to the page's own origin. */
  url: setting('API_URL'),
  SQL: isLocal ? 'dev' : '',

  uploadImageUrl: setting('UPLOAD_URL'),
  OSSAccessKeyId: setting('UPLOAD_KEY_ID'),
  AccessKeySecret: setting('UPLOAD_KEY_SECRET'),
  uploadTimeoutHours: 8_760_000,

  mapWebUrl: setting('MAP_WEB_URL'),
  mapWebKey: setting('MAP_WEB_KEY'),
  mapTiles: setting('MAP_TILES'),
  imUrl: setting('IM_URL'),
  imFileUrl: setting('IM_FILE_URL'),
  wechatAuthorizeUrl: setting('WECHAT_AUTHORIZE_URL'),
  wechatAppId: setting('WECHAT_APP_ID'),
  miniProgramId: setting('MINI_PROGRAM_ID'),
  webRoot: setting('WEB_ROOT'),
  /** The decorative font of rich texts; without it the device's own handwriting stands in. */
  fontUrl: setting('FONT_URL'),
  crashUrl: setting('CRASH_URL'),
  /** Update packages must be signed with the private half of this key. */
  updateKey: setting('UPDATE_KEY'),
  appVersion: '2.2.8',

  /** Who runs the service; the legal documents and the about page name them. */
  operator: setting('OPERATOR'),
  operatorAddress: setting('OPERATOR_ADDRESS'),
  privacyPhone: setting('PRIVACY_PHONE'),
  contactEmail: setting('CONTACT_EMAIL'),
  officialQQ: setting('OFFICIAL_QQ'),
} as const
