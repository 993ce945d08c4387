import type { DemoParty } from './demo'

/** Making something, reading, walking and talking together. */
export const company: DemoParty[] = [
  {
    host: 6,
    subject: '拉坯体验课:做一只自己天天会用的碗',
    category: '陶艺',
    pictures: ['pottery', 'flowers'],
    size: [900, 1200],
    when: '+2 14:00 3',
    place: ['象山艺术公社', '12号楼 一层 陶土工作室'],
    price: 168,
    seats: 6,
    joined: 5,
    community: '泥巴与釉',
    rebate: 0.05,
    bright: '小班六人,烧好顺丰寄到家',
    tags: '新手友好,室内,安静',
    text: `
      泥不会骗人,你急它就歪。下午三个小时,我们只做一件事:把一团泥慢慢拉成一只碗。
      # 包含什么
      - 两次拉坯机会,满意的那只留下
      - 围裙、工具、热茶和一点点心
      - 修坯、上釉、烧制,四周后寄给你
      !pottery
      指甲请剪短一些,戒指手链放在家里。做坏了不要紧,坏掉的坯回到桶里,下周又是新的泥。`,
    note: '课程开始前24小时可以免费改期。',
    questions: [
      [12, '小朋友可以一起来吗?八岁', '可以,不过拉坯机有点高,我给他准备捏塑的位置。'],
      [28, '碗能进微波炉和洗碗机吗?', '都可以,是1280度的高温瓷泥。'],
    ],
    photos: 5,
  },
  {
    host: 10,
    subject: '中英语言交换:一半时间英语,一半时间中文',
    category: '语言交换',
    pictures: ['reading', 'coffee'],
    size: [1200, 900],
    when: 'wed*6 19:00 2',
    place: ['五道口购物中心', '三层 靠窗长桌'],
    seats: 16,
    joined: 8,
    bright: '每桌四人,有话题卡,不会冷场',
    tags: '免费,英语交流,破冰',
    text: `
      每次有五六位在北京工作或读书的外国朋友。前一小时说英语,后一小时说中文,铃一响就换,谁也不占便宜。
      说错了没有人会笑,大家都在说自己不熟的那种语言。这周的话题是「小时候最怕的东西」。`,
    note: '饮料请自行购买,店家没有收我们场地费,大家多少喝一点。',
    questions: [[14, '口语很烂,只会点菜,可以吗?', '会点菜已经超过我第一次来的时候了。']],
  },
  {
    host: 22,
    community: '一页书房',
    subject: '慢读会:一个下午只读三十页',
    category: '读书',
    pictures: ['reading'],
    size: [900, 1200],
    when: 'sun*5 14:00 2.5',
    place: ['静安公园', '旁边的旧洋房 二楼书房'],
    seats: 9,
    joined: 6,
    isAudited: true,
    form: [['想聊的一本书', '一本就好', true]],
    bright: '轮流朗读,不交读后感',
    tags: '免费,安静,深度交流',
    text: `
      我们读得很慢。一个人读一页,停下来,有人说话就听,没人说话就翻到下一页。
      做编辑以后我才知道,大多数好句子第一遍都会被看漏。这个月读的是一本关于河流的散文集,书由我准备。`,
    note: '请不要迟到,朗读开始后门会关上。',
  },
  {
    host: 19,
    subject: '画一张会发光的贺卡',
    category: '手作',
    pictures: ['exhibition', 'flowers'],
    size: [1000, 1000],
    when: '+4 14:00 2.5',
    place: ['良渚文化村', '玉鸟集 小鹿画室'],
    price: 99,
    seats: 8,
    joined: 3,
    community: '泥巴与釉',
    bright: '水彩加一颗小灯珠,不会画画也做得好看',
    tags: '新手友好,室内,安静',
    text: `
      我不太会说话,所以这节课话也不多。音乐开着,颜料摆好,你画你的,我在旁边把线头焊好。
      做完的贺卡按一下会亮。上次有个姑娘送给了自己的妈妈,妈妈把它放在了床头。`,
    isInBlocks: true,
  },
  {
    host: 11,
    subject: '武康路建筑散步:看懂十二扇窗',
    category: 'City Walk',
    pictures: ['city'],
    size: [900, 1200],
    when: 'now -1 3',
    place: ['武康大楼', '路口对面的咖啡店门口'],
    price: 29,
    seats: 15,
    joined: 13,
    community: '周末去看展',
    bright: '建筑师带路,不赶打卡点',
    tags: '户外,城市中心,轻松',
    text: `
      同样走武康路,有人看网红,有人看窗。钢窗、木窗、飘窗、老虎窗,每一扇都在说这栋房子是什么时候、为谁盖的。
      两公里走三小时,走走停停。讲完你会开始抬头走路。`,
    note: '路上车多,听讲解时请站到人行道里面。',
    questions: [[22, '下雨怎么办?', '带伞,雨天的砖更好看。']],
    photos: 3,
  },
  {
    host: 21,
    subject: '松枝花环:用松果和棉花做一扇门的表情',
    category: '花艺',
    pictures: ['flowers'],
    size: [900, 1200],
    when: '+3 15:00 2',
    place: ['永庆坊', '二期 许愿花房'],
    price: 128,
    seats: 10,
    joined: 6,
    rebate: 0.05,
    bright: '松枝、棉花、干橙片,能挂三个月',
    tags: '室内,新手友好,安静',
    text: `
      这几天花房里都是松树的味道。材料我都配好了,你只需要决定它是热闹一点,还是安静一点。
      - 直径约35厘米,自己做自己带走
      - 送一小把当季鲜花
      - 有热苹果茶
      !flowers`,
    note: '松枝有点扎手,现场有手套。',
  },
  {
    host: 17,
    subject: '线上聊天室:今天过得怎么样?',
    category: '心理',
    pictures: ['yoga'],
    size: [1200, 900],
    when: 'mon*6 21:00 1',
    place: 'https://meet.velmora.example/evening',
    seats: 12,
    joined: 6,
    bright: '摄像头可以不开,沉默也可以',
    tags: '免费,安静,深度交流',
    text: `
      我做咨询师第七年。这不是咨询,只是每周一晚上留出一个小时,让几个人说说今天。
      # 三个约定
      - 不给建议,除非对方想要
      - 听到的故事留在这里
      - 随时可以离开,不用解释
      `,
  },
  {
    host: 1,
    subject: '第一次来Velmora?半小时带你认识这里',
    category: '新朋友',
    pictures: ['landscape'],
    size: [1200, 800],
    when: 'thu*8 20:00 0.5',
    place: 'https://meet.velmora.example/hello',
    joined: 14,
    bright: '怎么报名、怎么退票、怎么发起自己的第一个局',
    tags: '免费,新手友好,轻松',
    text: `
      每周四晚八点,小助手在线。十分钟介绍,二十分钟回答问题。
      你也会遇到同样刚来的朋友,很多人的第一个局就是在这里约出来的。`,
  },
  {
    host: 10,
    subject: '胡同写作散步:走一段,写一段',
    category: 'City Walk',
    pictures: ['city', 'reading'],
    size: [900, 1200],
    when: '+7 14:00 3',
    place: ['鼓楼', '鼓楼东大街 邮局门口'],
    price: 49,
    seats: 10,
    joined: 5,
    community: '周末去看展',
    bright: '三个停留点,三次十分钟书写',
    tags: '户外,安静,新手友好',
    text: `
      带一支笔就行,本子我准备。我们会在理发店门口、一棵枣树下和一扇锁着的门前各停十分钟,写下看到的、听到的、想到的。
      写完可以念,也可以不念。去年有一位大叔写了一行:「门没锁,是我没推。」`,
  },
]
