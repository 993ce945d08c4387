/** Beside every form that asks for the card itself. */
export const cardTips = [
  '1.姓名和证件号码必须为本人.',
  '2.身份认证绑定后无法修改.',
  '3.您提供的身份证件信息将受到严格的保护,仅用于身份验证、提现打款.',
  '4.未经本人许可不会用于其他用途.',
]
