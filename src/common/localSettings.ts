/**
 * What the app is set to when it runs against the local server. The production build takes each from the
 * variable of the same name with `VITE_` before it, and holds none of these.
 */
export const localSettings = {
  CHANNEL_ID: '10001',
  SECRET_KEY: 'localdevelopmentsecretlocaldevelopmentsecretlocaldevelopment0001',
  RONG_KEY: 'localrongkey1',
  API_URL: '',
  UPLOAD_URL: '/local/oss/',
  UPLOAD_KEY_ID: 'localaccesskeyid00000001',
  UPLOAD_KEY_SECRET: 'localaccesskeysecret0000000001',
  MAP_WEB_URL: '/local/map',
  MAP_WEB_KEY: 'localmapkey',
  MAP_TILES: '/local/map/tiles/{z}/{x}/{y}',
  IM_URL: '/local/im',
  IM_FILE_URL: '/local/im/files',
  WECHAT_AUTHORIZE_URL: '/local/wechat/authorize',
  WECHAT_APP_ID: 'localwechatapp',
  MINI_PROGRAM_ID: 'localminiprogram',
  WEB_ROOT: '',
  FONT_URL: '',
  CRASH_URL: '/local/crash',
  UPDATE_KEY: 'MFkwEwYHKoZIzj0CAQYIKoZIzj0DAQcDQgAEg5SjbBHiAKa8eDCklh+mrQrhcinQOYrb5I8XRnaFmxsms003gJu0Rw6i8G4gx1iDvNvfXhlkyiDjO0xzu2/nTw==',
  OPERATOR: 'Velmora（本地演示）',
  OPERATOR_ADDRESS: '本地演示环境，无注册地址',
  PRIVACY_PHONE: '13800000001',
  CONTACT_EMAIL: 'hello@velmora.example',
  OFFICIAL_QQ: '10000001',
}
