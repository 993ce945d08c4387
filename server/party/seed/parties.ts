import type { Theme } from '../../art'

/** A ticket kind: name, yuan, tickets (0 for no limit), then the lower prices and a description. */
export interface DemoKind {
  name: string
  price: number
  quantity?: number
  member?: number
  group?: number
  describe?: string
}

export interface DemoParty {
  /** People are numbered as their demo phones are. */
  host: number
  subject: string
  category: string
  /** The first is the cover; its size follows. */
  pictures: Theme[]
  size?: [width: number, height: number]
  /**
   * "+3 08:30 6": in three days at half past eight for six hours; "now -1 3": began an hour ago, lasts three;
   * "fri*8 19:30 4": the next eight Fridays.
   */
  when: string
  /** A place that the map knows with the last steps to the door, or a link. */
  place: [name: string, door: string] | string
  price?: number
  kinds?: DemoKind[]
  seats?: number
  joined?: number
  /** Waits for the host's word. */
  pending?: number
  isAudited?: boolean
  form?: [name: string, tips: string, isRequired?: boolean][]
  community?: string
  isCommunityOnly?: boolean
  isCancelled?: boolean
  rebate?: number
  bright: string
  tags: string
  /** Paragraphs; "# " begins a heading, "- " an entry of a list, "!" a picture of that theme. */
  text: string
  isInBlocks?: boolean
  note?: string
  /** Who asks what, and the host's answer. */
  questions?: [person: number, question: string, answer?: string][]
  photos?: number
  isFilmed?: boolean
  /** Group-buys: those who wait for a second buyer, and pairs. */
  groups?: number[][]
  /** What is said in its chat: minutes ago, who, what. */
  chat?: [ago: number, person: number, text: string][]
}

export const parties: DemoParty[] = [
  {
    host: 2,
    subject: '九溪十八涧轻装徒步 | 12公里溯溪到龙井',
    category: '徒步',
    pictures: ['hiking', 'landscape', 'camping'],
    size: [900, 1200],
    when: '+3 08:30 6',
    place: ['龙井村', '九溪公交站旁的大樟树下集合'],
    seats: 16,
    joined: 9,
    community: '城市徒步俱乐部',
    form: [['紧急联系人', '姓名和电话', true], ['徒步经验', '走过最长的一次是多少公里']],
    bright: '溪水、茶园、老树根,走累了就坐下喝杯龙井',
    tags: '新手友好,户外,一个人也可以',
    text: `
      这条线我带过二十多次,还是觉得它是杭州最温柔的一条山路。水不深,石头也好踩,第一次徒步的朋友完全可以走下来。
      # 大概怎么走
      - 08:30 九溪公交站集合,简单认识一下
      - 09:00 沿溪上行,过十几道小石墩
      - 11:30 龙井村午饭,农家菜AA,人均40左右
      - 13:00 穿茶园到翁家山,下撤
      !landscape
      全程不赶,走在最后的永远是我。路上想拍照就停,想聊天就聊,想一个人安静走一段也没关系。`,
    note: '请穿防滑的鞋,带1升以上的水和一双备用袜子。下小雨照常,大雨改期,前一晚八点在群里通知。',
    questions: [
      [3, '第一次徒步,平时只走路上班,能跟上吗?', '能的,全程爬升只有300米左右,走得慢我陪你。'],
      [19, '可以带狗狗吗?中型犬,很乖', '可以,牵好绳子就行,溪边它应该会很开心。'],
      [28, '午饭有素菜吗?'],
    ],
    chat: [
      [300, 2, '大家好,我是这次的领队阿澈。集合点定位发在公告里了'],
      [280, 3, '收到!需要带登山杖吗?'],
      [276, 2, '不强求,我车上有四根备用的,先到先得'],
      [90, 19, '已经在挑袜子了'],
    ],
  },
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
    host: 7,
    subject: '朝阳公园晨跑团:六分配速,边跑边聊',
    category: '跑步',
    pictures: ['running', 'city'],
    size: [1200, 800],
    when: 'tue,thu,sat*9 07:00 1',
    place: ['朝阳公园', '南门,穿橙色背心的就是我'],
    seats: 30,
    joined: 11,
    community: '晨跑小分队',
    bright: '不比快慢,跑完去喝豆浆',
    tags: '免费,户外,新手友好',
    text: `
      跑了十二个全马,最喜欢的还是不看表的早晨。一圈五公里,能说完整句子的速度就是对的速度。
      跟不上没关系,每次都有一位收尾的跑友。七点整出发,八点准时解散,不耽误上班。`,
    note: '天冷时手套帽子一定要戴。空腹跑的话兜里放颗糖。',
    questions: [[10, '下雨还跑吗?', '小雨照跑,大雨改去体育馆。']],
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
    host: 9,
    community: '飞盘有时',
    subject: '周末飞盘局,教到会为止',
    category: '飞盘',
    pictures: ['frisbee'],
    size: [1200, 900],
    when: 'sun*4 15:00 2',
    place: ['大学路创智天地', '江湾体育场 2号草坪'],
    price: 25,
    seats: 14,
    joined: 9,
    bright: '半小时教学加三局对抗,输的队请汽水',
    tags: '户外,热闹,新手友好',
    text: `
      第一次来的同学先跟我练反手,十分钟你就能扔出一条直线。分队会把新手和老手混在一起,没人会被晾在边上。
      衣服分深浅两色,我带了背心。受伤率很低,笑场率很高。`,
    note: '请穿运动鞋,不要穿带金属钉的足球鞋。',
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
    host: 24,
    subject: '紫金山看星星:这周没有月亮',
    category: '观星',
    pictures: ['stargazing', 'camping'],
    size: [900, 1200],
    when: '+6 19:30 3.5',
    place: ['紫金山', '天文台下停车场'],
    price: 45,
    seats: 18,
    joined: 12,
    form: [['紧急联系人', '姓名和电话', true]],
    bright: '两台望远镜,一位天文馆研究员',
    tags: '户外,带上朋友,亲子',
    text: `
      城市里也能看到星星,只是需要有人告诉你往哪儿看。我们会找到猎户座、昴星团,运气好能看到木星的四颗卫星排成一条线。
      我会带两台望远镜和一壶姜茶。请让眼睛休息二十分钟再来抱怨什么都看不见。`,
    note: '多云改期并全额退款,当天下午四点在群里定。手电请用红光。',
    questions: [
      [16, '几岁的孩子适合?', '六岁以上,更小的会先发现星星没有动画片好看。'],
      [26, '可以用手机拍吗?', '可以,我带了手机转接架。'],
    ],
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
    host: 32,
    subject: '较场尾净滩日:捡垃圾,也捡贝壳',
    category: '公益',
    pictures: ['sea'],
    size: [1200, 900],
    when: '+9 09:00 4',
    place: ['较场尾海滩', '民宿街尽头的救生塔'],
    seats: 40,
    joined: 21,
    bright: '三小时,一公里海岸线,数清楚每一只瓶子',
    tags: '免费,户外,亲子',
    text: `
      去年我们在这段沙滩捡到412个瓶盖、37只拖鞋,还有一封没有写完的信。
      # 安排
      - 09:00 领手套和袋子,讲怎么分类
      - 09:30 分组开捡,每组一位记录员
      - 12:00 称重、合影、下海
      捡到的数据会交给海洋所做统计,所以你不只是在打扫,也是在做研究。`,
    isInBlocks: true,
    note: '请带水杯,现场不提供瓶装水。涂好防晒。',
    questions: [[20, '从市区过去有拼车吗?', '有,报名后群里接龙,大概五台车。']],
  },
  {
    host: 23,
    subject: '攀岩第一课:今天就让你爬到顶',
    category: '攀岩',
    pictures: ['climbing'],
    size: [900, 1280],
    when: '+2 19:00 2',
    place: ['花城广场', '负一层 岩馆前台'],
    kinds: [
      { name: '体验票', price: 99, quantity: 8, member: 69, group: 79, describe: '含教练、岩鞋和安全带' },
      { name: '自带装备票', price: 59, quantity: 8, member: 39, describe: '需要有高空保护经验' },
    ],
    joined: 8,
    groups: [[31]],
    community: '今晚上墙',
    bright: '两小时四条线路,怕高的人最后都笑着下来',
    tags: '室内,新手友好,含装备',
    text: `
      攀岩不是靠手臂,是靠腿和一点点不服气。我教过一千多个新手,最小的五岁,最大的六十八岁。
      第一条线路五分钟就能爬完,第四条线路会让你想再来一次。`,
    note: '请穿宽松的裤子,指甲剪短。孕期和肩伤的朋友请不要参加。',
    questions: [[17, '恐高能来吗?', '能,先爬两米,想下来随时下来。']],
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
    host: 12,
    subject: '莲花山日出瑜伽',
    category: '瑜伽',
    pictures: ['yoga', 'landscape'],
    size: [1200, 900],
    when: 'sat,sun*6 06:30 1.25',
    place: ['莲花山公园', '风筝广场东侧草坡'],
    price: 15,
    seats: 20,
    joined: 7,
    bright: '六点半的城市,安静得像另一座城市',
    tags: '户外,新手友好,安静',
    text: `
      白天我是审计,早上我是一只舒服的猫。动作都很简单,重点是呼吸和晒太阳。
      结束后有我前一晚烤的面包,数量不定,质量稳定。`,
    note: '自带瑜伽垫,没有的话提前说,我多带两张。',
  },
  {
    host: 29,
    subject: '南滨路夜骑15公里,终点是一锅江湖菜',
    category: '骑行',
    pictures: ['cycling', 'food'],
    size: [1200, 900],
    when: '+4 19:00 3.5',
    place: ['弹子石老街', '游客中心门前'],
    seats: 12,
    joined: 8,
    bright: '重庆难得的平路,夜景一路亮到底',
    tags: '户外,热闹,AA制',
    text: `
      别人问重庆怎么骑车,我就带他们来南滨路。十五公里几乎没有坡,左手是江,右手是灯。
      共享单车也行,公路车请压着点速度。骑完吃江湖菜,人均60,吃不完不许走。`,
    note: '必须戴头盔,车灯要亮。我带了五顶头盔可以借。',
    questions: [[18, '完全没骑过夜路可以吗?', '可以,全程有专用道,我在前面,押尾的是老队员。']],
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
    host: 16,
    subject: '从中华门走到玄武湖:南京城墙半日',
    category: '徒步',
    pictures: ['city', 'hiking'],
    size: [1200, 900],
    when: '-1 09:00 5',
    place: ['老门东', '城门洞内侧'],
    price: 35,
    seats: 20,
    joined: 17,
    community: '周末去看展',
    bright: '历史老师带队,砖上的名字有故事',
    tags: '户外,带上朋友,轻松',
    text: `
      城墙上的每块砖都刻着烧砖人的名字,六百年前的质量责任制。我们会找到几个好玩的名字,替他们想想那天在做什么。
      半天走九公里,中间在台城下面吃鸭血粉丝汤。`,
    note: '城墙上没有遮挡,请带帽子。',
    questions: [
      [24, '门票包含在里面吗?', '包含的,还有一碗粉丝汤。'],
      [25, '走完大概几点?', '两点左右在玄武湖解散。'],
    ],
    photos: 9,
    isFilmed: true,
    chat: [
      [1500, 16, '今天辛苦各位了,照片可以传到相册里'],
      [1480, 24, '那块刻着「王小二」的砖我会记一辈子'],
      [1470, 25, '腿在抗议,心情很好'],
    ],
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
    host: 30,
    subject: '青城后山一日:台阶三千,云海随缘',
    category: '徒步',
    pictures: ['landscape', 'hiking', 'camping'],
    size: [900, 1200],
    when: '-4 07:00 11',
    place: ['宽窄巷子', '东广场 大巴集合'],
    price: 99,
    seats: 25,
    joined: 19,
    community: '城市徒步俱乐部',
    bright: '收藏家已收藏1024朵云,这次想收第1025朵',
    tags: '户外,周边游,含装备',
    text: `
      含往返大巴、门票和保险。上山四小时,下山坐索道,照顾各位的膝盖。
      山上有家豆花饭,老板每次都多给我一勺,你们跟着我就行。`,
    note: '台阶湿滑,登山杖请带上。',
    questions: [[15, '豆花饭辣不辣?', '辣度由你的表情决定。']],
    photos: 12,
    isFilmed: true,
  },
  {
    host: 20,
    subject: '深圳湾10公里夜跑,七分配速陪跑',
    category: '跑步',
    pictures: ['running', 'sea'],
    size: [1200, 900],
    when: 'now -0.5 2',
    place: ['深圳湾公园', '日出剧场台阶'],
    seats: 20,
    joined: 10,
    community: '晨跑小分队',
    bright: '慢一点,也会到',
    tags: '免费,户外,新手友好',
    text: `
      专门给第一次跑十公里的人。七分配速,每两公里停一次喝水,我会一直在最后一个人旁边。
      跑完在草地上拉伸,看对岸的灯。`,
    note: '请带反光的衣服或臂带。',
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
    host: 7,
    subject: '香山日出越野12公里',
    category: '跑步',
    pictures: ['landscape', 'running'],
    size: [900, 1200],
    when: '+2 05:30 4',
    place: ['香山公园', '东门'],
    seats: 12,
    joined: 0,
    isCancelled: true,
    bright: '大风蓝色预警,这次先不跑了',
    tags: '户外,周边游',
    text: `
      山上阵风八级,安全第一,本次取消。下个月挑个好天气再约,报过名的朋友优先。`,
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
    host: 2,
    subject: '莫干山竹海露营,两天一夜不看手机',
    category: '露营',
    pictures: ['camping', 'hiking', 'stargazing'],
    size: [900, 1200],
    when: '+11 13:00 22',
    place: ['断桥残雪', '北山街 停车场拼车出发'],
    price: 268,
    seats: 14,
    joined: 6,
    pending: 3,
    isAudited: true,
    form: [
      ['紧急联系人', '姓名和电话', true],
      ['饮食禁忌', '如有过敏或忌口请说明'],
      ['露营经验', '没有也没关系', true],
    ],
    community: '城市徒步俱乐部',
    rebate: 0.06,
    bright: '帐篷睡袋全包,带上自己和一件厚外套',
    tags: '户外,含装备,周边游',
    text: `
      手机会收进一个木盒子,第二天早上还你。第一个小时大家都不习惯,到了晚上没有人记得它。
      # 费用包含
      - 帐篷、防潮垫、四季睡袋
      - 一顿篝火晚餐,一顿竹林早饭
      - 保险和往返拼车
      !camping
      我会审核报名,主要是看身体情况和紧急联系人,不是面试。`,
    note: '山里的夜晚比城里冷十度,请带厚外套和厚袜子。开始前48小时可以全额退款。',
    questions: [
      [28, '早饭有素的吗?', '有竹笋粥和烤红薯,全素。'],
      [6, '一个人会分到和陌生人一个帐篷吗?', '单人单帐,想和朋友住一起的话备注一下。'],
    ],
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
  {
    host: 23,
    subject: '岩友会内部线路日:新线先爬',
    category: '攀岩',
    pictures: ['climbing', 'food'],
    size: [1200, 900],
    when: '+5 18:00 4',
    place: ['花城广场', '负一层 岩馆'],
    price: 20,
    seats: 24,
    joined: 9,
    community: '今晚上墙',
    isCommunityOnly: true,
    bright: '八条新线,命名权归第一个登顶的人',
    tags: '室内,热闹',
    text: `
      只对社群成员开放。定线员会在现场看大家骂他,爬完一起吃宵夜。`,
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
