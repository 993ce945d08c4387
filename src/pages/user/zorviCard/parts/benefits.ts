/** What members get, in the order of the pictures. */
export const benefits = ['运营工具', '收费功能', '优质圈子', '服务上架', '身份标识', '海量礼包', '社群学院', '商品上架']

export interface Shortcut {
  picture: number
  name: string
  lines: [string, string]
  route: string
  /** Only members get there. */
  isForMembers: boolean
  /** Wants a phone, a verified name and membership. */
  isPublishing: boolean
}

/** The ways in which members earn. */
export const shortcuts: Shortcut[] = [
  {
    picture: 11,
    name: '发起活动',
    lines: ['收费活动', '边玩边赚钱'],
    route: '/pages/publish/good/index',
    isForMembers: true,
    isPublishing: true,
  },
  {
    picture: 12,
    name: '创建社群',
    lines: ['门票入圈', '以专业变现'],
    route: '/pages/publish/community/index',
    isForMembers: false,
    isPublishing: true,
  },
  {
    picture: 13,
    name: '邀请会员',
    lines: ['长久分红', '越多越轻松'],
    route: '/pages/user/promote/index',
    isForMembers: true,
    isPublishing: false,
  },
]
