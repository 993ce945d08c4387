import type { DemoParty } from './demo'

/** What people gather around a table for: food, drinks and games. */
export const table: DemoParty[] = [
  {
    host: 4,
    subject: '周五桌游夜:下班来一局,规则五分钟讲完',
    category: '桌游',
    pictures: ['boardgame', 'coffee'],
    size: [1000, 1000],
    when: 'fri*8 19:30 3.5',
    place: ['大学路创智天地', '大学路 88号 二楼,推开有铃铛的那扇门'],
    price: 39,
    seats: 8,
    joined: 5,
    community: '周五桌游夜',
    rebate: 0.07,
    bright: '卡坦、璀璨宝石、只言片语轮着玩,零基础开局',
    tags: '新手友好,室内,近地铁',
    text: `
      每周五固定开桌,已经连开了一年多。来的人有程序员、护士、隔壁大学的老师,还有一位每次都赢的阿姨。
      # 这里没有
      - 没有人催你出牌
      - 没有人嫌你不会
      - 没有必须喝的酒
      39元包场地、饮料和一晚上的桌游。想玩哪一款可以提前在群里说,我背过去。`,
    note: '七点半准时开第一局,晚到的朋友会在第二局加入。',
    questions: [
      [9, '一个人来会不会尴尬呀?', '一大半都是一个人来的,坐下就有位置。'],
      [25, '能带自己的桌游吗?想推一款新的', '欢迎!最好是四人以上能玩的。'],
    ],
    photos: 4,
  },
  {
    host: 8,
    subject: '一桌十二杯:埃塞俄比亚咖啡杯测会',
    category: '咖啡',
    pictures: ['coffee'],
    size: [1000, 1200],
    when: '+4 15:00 2',
    place: ['五道营胡同', '46号院里,门口有只橘猫'],
    price: 58,
    seats: 12,
    joined: 7,
    community: '手冲研究所',
    bright: '用勺子吸溜,声音越大越专业',
    tags: '室内,轻松,含餐饮',
    text: `
      这批豆子刚到第三天,柑橘、茉莉、红茶、蓝莓,还有一支我自己都没想好怎么形容。
      不讲术语。你觉得像小时候的水果糖,那它就是水果糖。最后盲选一支,猜对产区的人带一包回家。`,
    isInBlocks: true,
    note: '请不要喷香水,也请吃过午饭再来,十二杯对空肚子不太友好。',
    questions: [[14, '喝完会不会睡不着?', '每杯只喝两三勺,总共不到一杯的量。']],
  },
  {
    host: 15,
    subject: '老成都火锅局,微辣起步,中途可以反悔',
    category: '美食',
    pictures: ['food'],
    size: [1000, 1000],
    when: '+1 18:30 3',
    place: ['太古里', '往东走两条街,没招牌的那家,我在门口等'],
    price: 88,
    seats: 10,
    joined: 10,
    bright: '鸳鸯锅、现切牛肉、厨师在场陪吃',
    tags: '含餐饮,热闹,一个人也可以',
    text: `
      火锅这个东西,一个人吃叫吃饭,十个人吃才叫火锅。
      菜我来点,保证每一样你都能说出来它为什么好吃。毛肚七上八下,黄喉多等半分钟,脑花随缘。
      !food
      88元含锅底、菜和酸梅汤,酒水自理。`,
    note: '有忌口提前在群里说一声。',
    questions: [[30, '完全不能吃辣的人能来吗?', '能,清汤那半边是我用三只鸡吊的。']],
  },
  {
    host: 26,
    subject: '围炉煮茶:从一饼老白茶聊起',
    category: '茶会',
    pictures: ['reading', 'food'],
    size: [1200, 800],
    when: '+5 14:30 2.5',
    place: ['大雁塔北广场', '见山书店 后院'],
    price: 68,
    seats: 8,
    joined: 4,
    pending: 1,
    isAudited: true,
    bright: '炭火、花生、红薯,和一饼2012年的白茶',
    tags: '室内,安静,深度交流',
    text: `
      书店开了三年,最受欢迎的位置一直是后院的炉子。一饼茶从第一泡喝到第十泡,味道在变,话题也在变。
      人不多,八位刚好围一圈。想安静坐着的人,也会有一把椅子。`,
    note: '茶会开始后请把手机放进门口的篮子里,当然,着急的电话可以接。',
  },
  {
    host: 28,
    subject: '没有肉的晚餐:九道菜,一间厨房',
    category: '美食',
    pictures: ['food', 'flowers'],
    size: [1200, 900],
    when: '+2 18:00 3',
    place: ['断桥残雪', '北山街 老别墅厨房'],
    price: 79.9,
    seats: 8,
    joined: 8,
    bright: '吃完才发现,忘了问肉在哪里',
    tags: '含餐饮,安静,室内',
    text: `
      蔬菜比你想的有意思。烤到焦糖化的卷心菜,像牛排一样切的花菜,用番茄水做的冰沙。
      八个人,一张长桌,菜从厨房递出来的时候我会说一句它从哪里来。`,
    isInBlocks: true,
    note: '含坚果和大豆,过敏请提前告诉我。',
  },
  {
    host: 31,
    subject: '六人推理本《雾港来信》,还差最后一位',
    category: '剧本杀',
    pictures: ['theatre', 'boardgame'],
    size: [1200, 900],
    when: '+1 19:00 4.5',
    place: ['TIT创意园', '5号楼 雾港剧场'],
    price: 88,
    seats: 6,
    joined: 5,
    bright: '还原本,不撕不飙戏,逻辑党友好',
    tags: '室内,热闹,一个人也可以',
    text: `
      五个人已经到齐,就等你来当第六封信的主人。角色开场前抽签,性别不限。
      本子是我和朋友写的,测了十一车,凶手只被完整还原过两次。`,
    note: '中途不能离场,请先吃点东西。',
  },
  {
    host: 25,
    subject: '光谷狼人杀:新人村,不骂人',
    category: '桌游',
    pictures: ['boardgame'],
    size: [1000, 1000],
    when: '-3 19:00 3',
    place: ['光谷广场', '世界城 五楼 桌游吧'],
    seats: 12,
    joined: 12,
    bright: '预言家第一晚被刀也要保持微笑',
    tags: '免费,热闹,新手友好',
    text: `
      我玩了三年狼人杀,从来没赢过,所以特别适合带新人。
      十二人标准局,会有人教你每个身份怎么说话。输了的人讲一个冷笑话。`,
    photos: 4,
  },
  {
    host: 8,
    subject: '周末拉花小课:倒出你的第一颗心',
    category: '咖啡',
    pictures: ['coffee', 'flowers'],
    size: [1000, 1250],
    when: 'sat*4 10:00 2',
    place: ['五道营胡同', '46号院 吧台'],
    kinds: [
      { name: '单人课', price: 128, quantity: 6, member: 98, describe: '每人十杯牛奶的练习量' },
      { name: '双人同行', price: 118, quantity: 4, group: 99, describe: '和朋友拼一个工位' },
    ],
    joined: 3,
    groups: [[7]],
    community: '手冲研究所',
    bright: '失败的那几杯也很好喝',
    tags: '室内,新手友好,含餐饮',
    text: `
      拉花的秘密在打奶,不在手抖。前四十分钟只练奶泡,后面你会突然发现心形自己长出来了。
      结业作品拍照留念,然后当场喝掉。`,
  },
  {
    host: 4,
    subject: '德式桌游马拉松:从早上十点玩到晚上十点',
    category: '桌游',
    pictures: ['boardgame', 'food'],
    size: [1200, 900],
    when: '+8 10:00 12',
    place: ['大学路创智天地', '大学路 88号 二楼'],
    kinds: [
      { name: '全天票', price: 129, quantity: 16, member: 109, group: 99, describe: '含午餐、晚餐和无限续杯' },
      { name: '下午票', price: 69, quantity: 8, describe: '14:00入场' },
    ],
    joined: 7,
    groups: [[25], [9, 31], [11]],
    community: '周五桌游夜',
    rebate: 0.07,
    bright: '重策三款、中策六款,积分排名有奖',
    tags: '室内,热闹,含餐饮',
    text: `
      一年一次的老规矩。上午热身,下午开重策,晚饭以后进入没有人记得时间的阶段。
      # 今年的主菜
      - 一款关于香料贸易的
      - 一款关于修铁路的
      - 一款说明书有48页的,我替你们读完了
      积分第一名带走奖杯,奖杯是去年第一名自己捏的。`,
    questions: [[25, '中途可以出去透气吗?', '可以,楼下就是便利店,记得帮我带瓶可乐。']],
  },
  {
    host: 3,
    subject: '周日早市买菜,然后一起做顿早午餐',
    category: '美食',
    pictures: ['food', 'flowers', 'coffee'],
    size: [1000, 1000],
    when: 'sun 09:00 4',
    place: ['新天地', '马当路 早市入口'],
    price: 45,
    seats: 7,
    joined: 4,
    bright: '三十块钱的菜能做出什么,去了才知道',
    tags: '含餐饮,轻松,一个人也可以',
    text: `
      菜市场是一座城市最诚实的地方。我们分两组,每组三十块预算,买到什么做什么。
      厨房借的是朋友家的,有一张很大的桌子和一只很胖的猫。`,
    questions: [[8, '完全不会做饭能参加吗?', '能,洗菜和夸人也是很重要的岗位。']],
  },
]
