import type { DemoParty } from './demo'

/** What there is to hear and to see. */
export const stage: DemoParty[] = [
  {
    host: 5,
    subject: '苏打绿洲「晚安之前」不插电专场',
    category: '音乐现场',
    pictures: ['music', 'theatre'],
    size: [900, 1260],
    when: '+5 20:00 2',
    place: ['巨鹿路758号', '3号楼地下一层'],
    kinds: [
      { name: '早鸟票', price: 68, quantity: 10, describe: '数量有限,卖完即止,不能退改' },
      { name: '单人票', price: 98, quantity: 60, member: 78, group: 75, describe: '含一杯软饮,站席,先到先选位置' },
      { name: '前排沙发票', price: 158, quantity: 12, describe: '前两排沙发,送签名歌词本' },
    ],
    joined: 18,
    groups: [[14], [10, 27]],
    community: '不插电音乐会',
    rebate: 0.1,
    bright: '一把琴,十二首歌,三首还没发表',
    tags: '室内,轻松,一个人也可以',
    text: `
      这一年写了很多歌,大部分写在出租屋的厨房里。趁还记得每一句是怎么来的,把它们唱给你们听。
      没有乐队,没有返送,没有灯光秀。一把木吉他,一支话筒,中间会聊聊歌里的人。
      !music
      最后半小时点歌,会唱的我唱,不会唱的我们一起唱。`,
    note: '19:30开门。演出中请把手机调成静音,拍照可以,闪光灯不行。',
    questions: [
      [31, '现场可以买到专辑吗?', '有黑胶和CD,签名不另收费哈哈。'],
      [22, '一米五五站后面看得见吗?', '台子有六十公分高,后面还有台阶,放心。'],
    ],
  },
  {
    host: 3,
    subject: '看展搭子:先看摄影展,再去喝手冲',
    category: '看展',
    pictures: ['exhibition', 'coffee'],
    size: [1200, 900],
    when: '+1 14:00 3',
    place: ['上生·新所', '海军俱乐部泳池边'],
    seats: 6,
    joined: 4,
    bright: '展览免费,咖啡各付各的',
    tags: '一个人也可以,轻松,城市中心',
    text: `
      一个人看展有点可惜,看完没人说话。找五个人一起,不用懂摄影,看到喜欢的照片就停久一点。
      看完去旁边喝咖啡,每个人讲一张自己记得的照片。上次有人讲哭了,也有人讲的是展厅的灭火器。`,
    questions: [[11, '展览需要提前预约吗?', '我统一约好,到了报我名字就行。']],
  },
  {
    host: 14,
    subject: '屋顶放映:一部不剧透的老科幻',
    category: '电影',
    pictures: ['film', 'stargazing'],
    size: [1200, 900],
    when: '+6 19:00 3',
    place: ['三里屯太古里', '北区 屋顶花园 东侧电梯上五层'],
    seats: 20,
    joined: 8,
    pending: 2,
    isAudited: true,
    form: [['自我介绍', '几句话就好', true], ['最近看的一部电影', '不好看的也算']],
    bright: '毯子、热红酒、看完围着暖炉聊',
    tags: '免费,户外,深度交流',
    text: `
      片名先不说,说了你就会去查评分。只透露三件事:它比你我都老,没有外星人,结尾会安静很久。
      座位不多,所以报名要写几句话。我不看学历也不看星座,只想知道你最近被什么打动过。`,
    note: '屋顶风大,请穿比你以为的更厚的衣服。',
    questions: [[31, '有字幕吗?', '有中文字幕。']],
  },
  {
    host: 13,
    subject: '华侨城扫街:只带一支定焦镜头',
    category: '摄影',
    pictures: ['city', 'exhibition'],
    size: [900, 1350],
    when: '+2 16:00 3',
    place: ['华侨城创意园', 'B10栋 楼梯口'],
    seats: 10,
    joined: 6,
    bright: '蓝调时刻收工,互相选一张最好的',
    tags: '免费,户外,安静',
    text: `
      规则很简单:一支定焦,或者手机不许变焦。想拍近,就走近。
      # 三个小作业
      - 一张没有人但有人气的照片
      - 一张只有影子的照片
      - 一张你平时会删掉的照片
      天黑以后找个地方坐下,每人交三张,互相说说为什么。胶片党欢迎,冲好了再补交。`,
    questions: [[32, '只有手机可以参加吗?', '当然,去年选出来最好的一张就是手机拍的。']],
    photos: 6,
  },
  {
    host: 27,
    subject: 'Luna Chen 四重奏 | 外滩的爵士夜晚',
    category: '音乐现场',
    pictures: ['music', 'city'],
    size: [1200, 900],
    when: 'fri*4 21:00 2',
    place: ['外滩', '中山东一路 老仓库三楼'],
    kinds: [
      { name: '吧台票', price: 120, quantity: 20, group: 96, describe: '高脚凳,离萨克斯最近' },
      { name: '圆桌票', price: 180, quantity: 24, member: 150, group: 148, describe: '四人拼桌,含一杯特调' },
    ],
    joined: 9,
    groups: [[22], [3]],
    community: '不插电音乐会',
    rebate: 0.08,
    bright: '标准曲上半场,下半场看心情',
    tags: '室内,城市中心,带上朋友',
    text: `
      每周五晚九点,老地方。上半场唱你听过的,下半场唱我们刚刚才想到的。
      鼓手下个月去纽约,所以这几场会比平时更舍不得结束。`,
    note: '演出期间请小声交谈,曲间可以大声鼓掌。',
  },
  {
    host: 18,
    subject: '即兴喜剧工作坊:没有剧本,也没有台词',
    category: '戏剧',
    pictures: ['theatre'],
    size: [1000, 1250],
    when: '+3 19:00 2.5',
    place: ['东郊记忆', '小剧场 排练厅B'],
    kinds: [
      { name: '参与票', price: 79, quantity: 14, group: 59, describe: '上台玩,零基础' },
      { name: '观众票', price: 29, quantity: 20, describe: '坐着笑就好' },
    ],
    joined: 10,
    groups: [[30], [15, 29]],
    bright: '即兴的第一条规则:对方说什么都先说「好啊」',
    tags: '热闹,破冰,室内',
    text: `
      我见过最社恐的程序员,在第三个游戏里演了一台坏掉的扫地机器人,全场笑到蹲下。
      这不是表演课,是一群大人重新学习怎么玩。练两小时,最后二十分钟给观众票的朋友看。`,
    note: '请穿方便活动的衣服。',
  },
  {
    host: 14,
    subject: '四支短片和它们的导演',
    community: '放映室',
    category: '电影',
    pictures: ['film'],
    size: [1200, 900],
    when: '-2 19:30 2.5',
    place: ['798艺术区', '七星东街 小放映厅'],
    price: 30,
    seats: 30,
    joined: 22,
    bright: '四支片子加起来七十分钟,聊天聊了九十分钟',
    tags: '室内,深度交流,一个人也可以',
    text: `
      都是第一次拍片的人。有一支是用手机拍的,有一支拍了四年。
      放完导演会坐在第一排,转过身来,你问什么都行。`,
    photos: 5,
  },
  {
    host: 13,
    subject: '暗房体验:看照片从水里慢慢出现',
    category: '摄影',
    pictures: ['exhibition', 'film'],
    size: [900, 1200],
    when: '+8 13:30 3.5',
    place: ['华侨城创意园', 'A3栋 地下暗房'],
    price: 138,
    seats: 5,
    joined: 2,
    bright: '黑白手工放大,带走两张八寸',
    tags: '室内,安静,新手友好',
    text: `
      红灯下面,一张白纸放进药水,十几秒以后有人的轮廓浮出来。我看了二十年,每次还是会屏住呼吸。
      没有底片也没关系,我有几卷九十年代的老深圳,可以借你放。`,
    isInBlocks: true,
    note: '药水气味不大,对醋味敏感的朋友请戴口罩。',
  },
]
