/*
 * Holds the demo posts as plain data, written in short forms that are easy to edit: people by
 * number, communities and places by name, forwarded things by their first words. seedDynamic in
 * seed.ts resolves these forms and writes the rows, likes and comments. The position in the list
 * matters, because seedDynamics derives a post's id from its index; a post put in the middle
 * shifts the ids of those after it. The texts are also reused as filler for the long feed among
 * the test states, so removing one changes what that feed says.
 */
import type { DynamicPrivacy, ForwardType } from '@contracts/dynamic'
import type { Theme } from '../../art'
import type { icons } from '../../art'

/** Who says what, and who answers; people are numbered as their demo phones are. */
export type Remark = [person: number, text: string, ...replies: [person: number, text: string][]]

/**
 * Just the author and the age are required; the kind of post follows from which other fields are
 * set. A forward wins over a link, a link over a film, a film over pictures, and what has none of
 * these is text. An article that isn't a forward, link or film is stored as text too, even with
 * pictures, and is told apart by its category. So a post with both pictures and a forward is typed
 * as a forward, though its pictures are still stored with it.
 */
export interface DemoPost {
  /**
   * Counted from 1, so 3 is the entry at index 2 of the people list. There is no person 0, and a
   * number beyond the end of that list stops the seeding with an error. The author is left out
   * when likes are handed out.
   */
  by: number
  /** Hours ago. */
  ago: number
  /**
   * Stored as the content, or as an empty string when left out; an article's own text takes its
   * place. The opening words also serve as a name: the forward of '凌晨四点的营地' finds the first post
   * whose text starts that way. Change such an opening together with the forwards that quote it,
   * and keep it different from the openings of other posts.
   */
  text?: string
  /**
   * One picture is made for each theme, in this order. A theme may be repeated, since each place
   * in the list adds 17 to the number given to cover: with a post number of 100, two 'frisbee'
   * entries get 100 and 117. Seeding doesn't pass through the checks for written posts, so keep to
   * their limit of nine here, which the longest list just reaches. Articles have a single entry,
   * their cover.
   */
  pictures?: Theme[]
  /**
   * Applies to all pictures of the post alike, with the width first. Left out, it is 1200 by 900;
   * [900, 1200] gives upright pictures instead. A film's cover has its own fixed size and an
   * article's inner pictures don't use this one.
   */
  size?: [width: number, height: number]
  /**
   * Gives the post two resources, a camping cover and then the video, the same order that
   * publishing asks for. The film is the same one for whichever post sets this, and pictures and
   * size are then ignored.
   */
  isFilm?: boolean
  /**
   * Becomes the JSON text that link cards read: the title as linkTitle, the icon's name turned
   * into its URL, and the address as link. The icon must be a key of icons, which the compiler
   * checks; as that import is of a type, it loads nothing at run time.
   */
  link?: [title: string, icon: keyof typeof icons, address: string]
  /** Paragraphs; "# " begins a heading, "- " an entry of a list, "!" a picture of that theme. */
  article?: { title: string; text: string }
  /** A person's number, or how the party, community, site, wish or post begins. */
  forward?: [type: ForwardType, what: string]
  /**
   * The full name, compared for equality, unlike the name in a forward, where the beginning will
   * do. A name that matches no seeded community isn't reported: the post is then stored with an
   * empty communityId, as if it had been written outside any community.
   */
  community?: string
  /** Only its members find it. */
  isInside?: boolean
  /**
   * 'all' when left out. Seeding stores the value as it is, without the checks that publishing
   * makes, so 'community-can' needs a community beside it, as the vote of '周五桌游夜' has. Posts with
   * another value than 'all' are also kept out of the favourites that people start with.
   */
  privacy?: DynamicPrivacy
  /**
   * The exact name of an entry in the map's places, from which the address, latitude and longitude
   * are all taken. With no match the three are left out together, so a misspelt name shows as a
   * post without a place and not as an error.
   */
  place?: string
  /**
   * How many people like it, none when left out. The number is capped at the count of people other
   * than the author, so a larger one just means that everybody else does. Who they are follows
   * from the post's id, and so stays the same from one seeding to the next.
   */
  likes?: number
  /**
   * Listed in the order they were said: a comment, its replies, then the next comment, each later
   * than the one before. In the first post, person 8 comments, 3 answers 8, 8 answers 3, and then
   * 13 begins a new comment. Because a further reply is addressed to whoever wrote the reply
   * before it, moving replies around changes who is being answered. The times are worked out from
   * the post's age, so none are given here.
   */
  comments?: Remark[]
}

/** The latest first. */
export const posts: DemoPost[] = [
  {
    by: 3, ago: 0.4,
    text: '下班路上被这家小店的灯光留住了。老板说今天最后一杯耶加送给我,因为我是唯一一个没看手机的客人。',
    pictures: ['coffee'], size: [1200, 900], place: '武康大楼', likes: 18,
    comments: [
      [8, '哪家哪家?我要去学习一下怎么留客人', [3, '武康路拐角,门口有只橘猫的那家'], [8, '懂了,先养猫']],
      [13, '这个光线,请务必再拍一张'],
    ],
  },
  {
    by: 9, ago: 0.9,
    text: '今天的飞盘局来了九个新人,有三个人第一次扔就上手了。队长宣布:天赋是存在的,但不会跑位也是真的。',
    pictures: ['frisbee', 'frisbee', 'city'], community: '飞盘有时', place: '大学路创智天地', likes: 26,
    comments: [
      [20, '不会跑位说的是我吗', [9, '我没有点名'], [23, '他点了'], [20, '收到,下周加练']],
      [18, '下次可以边扔边演吗'],
      [11, '膝盖还好吗各位'],
    ],
  },
  {
    by: 2, ago: 1.6,
    text: '周六九溪的队伍还差七个人。水位刚刚好,茶园刚采完第二遍,是一年里最舒服的几天。',
    forward: ['party', '九溪'], community: '城市徒步俱乐部', likes: 27,
    comments: [
      [16, '南京坐高铁过来赶得上集合吗?', [2, '七点前的车就可以,我等你到八点四十']],
      [30, '已报名,云朵收藏家今天想收藏水花'],
    ],
  },
  {
    by: 5, ago: 2.3,
    text: '新歌写到第二段卡住了,先去楼下淋了一会儿雨。雨没有给我答案,但给了我一个前奏。',
    likes: 19,
    comments: [[27, '前奏什么调?我带贝斯来', [5, '降E,晚上八点排练室见']], [10, '这句话可以直接当歌词了']],
  },
  {
    by: 13, ago: 3.1,
    text: '最后一卷Portra 400,留给了这个傍晚。',
    pictures: ['landscape', 'city', 'sea', 'landscape', 'cycling', 'city', 'flowers', 'sea', 'landscape'],
    place: '华侨城创意园', likes: 22,
    comments: [[7, '第五张,请收下我的膝盖'], [14, '颜色太好了,想借来当片尾', [13, '拿去,记得请我看首映']]],
  },
  {
    by: 6, ago: 4.5,
    article: {
      title: '第一次拉坯,碗为什么总是歪的',
      text: `
        开店六年,我见过大概两千只歪掉的碗。它们歪的原因各不相同,但第一只歪碗几乎都输在同一个地方:太着急。
        # 先把泥放在正中间
        拉坯机转起来以后,泥会告诉你它在不在中心。手要稳,呼吸要慢,不是你去推它,而是等它自己转圆。
        !pottery
        # 三件小事
        - 手肘抵住大腿,别悬在空中
        - 水要少,泥太湿就站不住
        - 起高的时候在心里数三下
        歪了也没关系。我家里每天用的那只碗,就是当年第一只,口沿像一片没睡醒的荷叶。`,
    },
    pictures: ['pottery'], community: '泥巴与釉', likes: 25,
    comments: [[19, '我的那只现在装钥匙,特别合适'], [12, '原来要数三下!我都是屏住呼吸']],
  },
  {
    by: 18, ago: 5.2, text: '有人想组一个完全不准备的周末吗?具体做什么,见面再说。', likes: 15,
    comments: [[9, '我负责迟到'], [25, '我负责带零食', [18, '很好,剧组齐了']], [31, '规则设计师路过:没有规则也是规则']],
  },
  {
    by: 2, ago: 6.4, text: '凌晨四点的营地,火还没灭。声音打开,能听见柴在说话。', isFilm: true, place: '龙井村', likes: 20,
    comments: [[24, '头顶那片天我认得,下次一起', [2, '等你挑个没有月亮的周末']], [3, '已经循环了五遍']],
  },
  {
    by: 10, ago: 7.8, text: '整理了一份适合一个人走的胡同散步路线,雨天也能走。',
    link: ['胡同散步地图:七段不赶路的下午', '地图', 'https://example.com/hutong-walk'], likes: 30,
    comments: [[8, '第三段的终点就是我店门口,故意的吧', [10, '写散步路线的人也要喝咖啡']]],
  },
  {
    by: 4, ago: 9, text: '介绍一下我们桌游夜最安静也最会赢的人。', forward: ['user', '31'], community: '周五桌游夜', likes: 12,
    comments: [[31, '低调,低调'], [25, '他上周赢了我四局!四局!']],
  },
  {
    by: 8, ago: 10.5, text: '杯测会的笔记都收进这个社群了,想认真喝一杯咖啡的人可以来坐坐。',
    forward: ['community', '手冲研究所'], likes: 25,
  },
  {
    by: 21, ago: 12, text: '周三换花日。今天是洋桔梗,配了两枝尤加利。',
    pictures: ['flowers', 'flowers'], size: [900, 1200], place: '永庆坊', likes: 20,
    comments: [[12, '每周三都在等这条'], [17, '光是看着就松了一口气']],
  },
  {
    by: 15, ago: 14, text: '试了十一家,终于找到一家不会偷偷减辣的。地址在图里,自己放大。',
    pictures: ['food', 'food', 'food', 'food'], place: '太古里', likes: 28,
    comments: [[29, '重庆人表示需要亲自鉴定', [15, '来,我请,你买单'], [29, '?']], [28, '有素锅吗', [15, '有,还挺香']]],
  },
  {
    by: 27, ago: 16, text: '周五的老地方,换了新的钢琴手。想听什么可以在评论里点,我挑三首。',
    forward: ['party-session', 'Luna'], community: '不插电音乐会', likes: 24,
    comments: [[5, 'Misty!'], [13, '想听一首慢到能拍长曝光的']],
  },
  {
    by: 2, ago: 18, text: '手里还有几张卡,送给愿意一直出门走走的人。', forward: ['zorvi-card', '0'], likes: 29,
    comments: [[23, '我愿意,我天天出门']],
  },
  {
    by: 20, ago: 20, text: '十公里,比上个月快了四分钟。慢一点,真的也会到。', pictures: ['running'], community: '晨跑小分队',
    place: '深圳湾公园', likes: 28, comments: [[7, '配速稳得像节拍器'], [32, '路过的海獭为你鼓掌']],
  },
  {
    by: 22, ago: 22,
    article: {
      title: '一本书读三遍,到底在读什么',
      text: `
        第一遍读故事,第二遍读句子,第三遍读自己。
        上个月的慢读会,我们六个人用一个下午读了三十页。没有人划重点,也没有人抢着说话。
        !reading
        # 我的一点笨办法
        - 读到想发给朋友的句子,就停下来抄一遍
        - 书签夹在想吵架的那一页
        - 读完先别看书评
        书是会变的。或者说,再翻开它的时候,你已经换了一个人。`,
    },
    pictures: ['reading'], community: '一页书房', likes: 16,
    comments: [[26, '第三遍读自己,收下这句'], [17, '想吵架的那一页,太懂了']],
  },
  {
    by: 24, ago: 25, text: '转给还没看过日出的人。', forward: ['dynamic', '凌晨四点的营地'], likes: 19,
  },
  {
    by: 12, ago: 27, text: '想好好写字的人,先看看这一篇。', forward: ['article', '一本书读三遍'], likes: 11,
  },
  {
    by: 32, ago: 29, text: '净滩日的成果:四十二公斤垃圾,一只迷路的寄居蟹,十七个晒红的鼻子。寄居蟹已安全回家。',
    pictures: ['sea', 'sea', 'sea'], place: '较场尾海滩', likes: 18,
    comments: [[20, '我的鼻子是第十六个'], [30, '给寄居蟹颁奖']],
  },
  { by: 11, ago: 31, text: '只给关注我的朋友看:新项目的第一张草图,先别外传。', pictures: ['city'], privacy: 'fans-can', likes: 9 },
  { by: 3, ago: 33, text: '写给互相关注的你们:下个月我要搬家了,欢迎来帮忙吃掉冰箱。', privacy: 'fans-follow', likes: 8 },
  { by: 3, ago: 34, text: '备忘:周四交方案,周五请自己吃顿好的。', privacy: 'only-me' },
  {
    by: 4, ago: 36, text: '群内投票:下周五开《雾港来信》还是新到的那盒德式?评论区排队。', community: '周五桌游夜',
    privacy: 'community-can', likes: 7, comments: [[14, '雾港!'], [25, '能赢的那个'], [9, '德式,我带计算器']],
  },
  {
    by: 23, ago: 38, text: '内部线路日的新线已经定好了,先别告诉隔壁岩馆。', pictures: ['climbing'], community: '今晚上墙',
    isInside: true, likes: 10,
  },
  {
    by: 10, ago: 40, text: '一起去看日照金山的人,房间里还差两位。不用会爬山,会早起就行。', forward: ['talk', '一起去贡嘎'], likes: 17,
    comments: [[30, '早起我可以,再睡回去我也可以'], [2, '高反药我来准备']],
  },
  {
    by: 13, ago: 42, text: '把常拍的几个社群都放在这个站点里了,周末不知道去哪的时候可以翻一翻。', forward: ['site', '看见与听见'], likes: 14,
  },
  {
    by: 22, ago: 44, text: '一个人买太贵,两个人刚刚好。周五的爵士夜,还差一位拼友。', forward: ['pintuan', 'Luna'], likes: 9,
    comments: [[27, '来的人,我唱完会下来碰杯']],
  },
  {
    by: 1, ago: 46,
    article: {
      title: '第一次参加线下聚会,可以这样开始',
      text: `
        很多人问我们:一个人去,会不会没有人说话?
        会有人说话的。每一场活动里,差不多一半的人都是第一次来。
        # 挑一场小的
        六到十个人最舒服。读书、咖啡、桌游,手里有事做,就不用急着找话题。
        !coffee
        # 到了以后
        - 早到十分钟,先和局主打个招呼
        - 记住一个人的名字,就够了
        - 累了可以先走,不用解释
        # 回来以后
        在动态里说说今天,或者给聊得来的人点个赞。下一次见面,你们就是熟人了。`,
    },
    pictures: ['camping'], likes: 27,
    comments: [[25, '记住一个人的名字,这条太好用了'], [19, '社恐表示可以早到,但请让我先躲一会儿', [1, '欢迎躲,茶水在右手边']]],
  },
  {
    by: 31, ago: 48,
    text: '做了三年桌游规则,最大的体会是:规则写得越长,桌上吵得越久。\n新游戏这周封版,一共只有四条规则。第一条是可以悔棋,第二条是只能悔一次,第三条是悔完要请大家喝水,第四条是请记得前面三条。\n想来试玩的朋友留个言,周日下午,大学路老地方,桌子够大,水也够多。',
    pictures: ['boardgame', 'boardgame'], place: 'TIT创意园', likes: 15,
    comments: [[4, '第三条是为你自己写的吧', [31, '被发现了']], [14, '我来,我专门悔棋']],
  },
  {
    by: 17, ago: 50, text: '今天有人问我,怎么判断自己是不是真的累了。我说,如果连喜欢的东西都不想打开,就先睡一觉。', likes: 20,
    comments: [[12, '睡了,谢谢南风老师'], [19, '怪不得画笔一周没动']],
  },
  {
    by: 14, ago: 53, text: '第三支短片杀青!感谢借厨房的、借猫的、借雨伞的,还有负责假装路人的每一位。', pictures: ['film', 'city', 'film', 'theatre', 'film'],
    place: '三里屯太古里', likes: 23, comments: [[18, '路人乙前来领盒饭'], [21, '花是我送的,记得写进字幕', [14, '写了,比我名字还大']]],
  },
  {
    by: 28, ago: 56, text: '九道菜,没有一道是肉,有三个人吃完问我红烧肉怎么做的。答案是冻豆腐。', pictures: ['food', 'food'], size: [900, 1200],
    place: '断桥残雪', likes: 19, comments: [[15, '作为厨师,我承认我也没吃出来']],
  },
  {
    by: 24, ago: 59, text: '昨晚紫金山,曝光四十分钟。那条斜线不是飞机,是国际空间站路过。', pictures: ['stargazing'], place: '紫金山', likes: 30,
    comments: [[7, '这张可以洗出来挂墙上'], [16, '历史老师默默收藏,下周给学生看']],
  },
  {
    by: 29, ago: 62, text: '南滨路夜骑路线更新,把最陡的那段绕开了,换成一家江湖菜。', link: ['南滨路夜骑:15公里平路版', '地图', 'https://example.com/night-ride'],
    likes: 13, comments: [[11, '这才叫合理规划']],
  },
  {
    by: 19, ago: 65, text: '给楼下每只猫都画了一张证件照。', pictures: ['flowers', 'pottery', 'coffee', 'landscape', 'reading', 'sea'], likes: 27,
    comments: [[3, '请问办证需要本猫到场吗', [19, '需要,但它们从不准时']], [6, '想把第二张烧在杯子上']],
  },
  {
    by: 26, ago: 68, text: '书店的名字想好了,叫「见山」。第一面书架留给你们,每人推荐一本,写一句话贴在旁边。', pictures: ['reading'],
    place: '大雁塔北广场', likes: 16,
    comments: [[22, '我先来:《看不见的城市》,适合迷路的时候读'], [10, '《小于一》,适合冬天'], [16, '推荐《万历十五年》,适合上班路上']],
  },
  {
    by: 23, ago: 71, text: '今天有位六十二岁的叔叔第一次爬到顶,下来以后说:原来怕高的人站在高处也会笑。', pictures: ['climbing', 'climbing'],
    community: '今晚上墙', likes: 27, comments: [[32, '看哭了'], [17, '这句话请让我用在课上']],
  },
  {
    by: 16, ago: 74, text: '城墙上的砖,很多都刻着烧它的人的名字。六百年过去了,质量问题还能找到本人。', pictures: ['city', 'landscape', 'city'],
    place: '老门东', likes: 26, comments: [[11, '建筑师看完压力很大'], [31, '最早的实名制规则']],
  },
  {
    by: 30, ago: 77, text: '第1025朵云,长得像一只在跑步的河马。', pictures: ['landscape'], place: '宽窄巷子', likes: 29,
    comments: [[20, '它配速多少']],
  },
  {
    by: 25, ago: 80, text: '狼人杀又输了。但是今天当平民的时候,有一个人相信了我整整两轮。', likes: 25,
    comments: [[31, '那个人是狼', [25, '……'], [4, '是的,是我']]],
  },
  {
    by: 12, ago: 84, text: '审计季结束!奖励自己烤了一炉面包,分给整层楼。', pictures: ['food', 'food', 'food'], likes: 20,
    comments: [[28, '闻到了,从杭州闻到的'], [3, '明年想和你做同事']],
  },
  {
    by: 7, ago: 88, text: '全马前最后一次长距离。二十八公里,遇到三只狗、一场雾和一位一直在唱歌的大爷。', pictures: ['running', 'landscape'],
    community: '晨跑小分队', place: '香山公园', likes: 22, comments: [[29, '大爷唱的什么'], [20, '稳!赛道见']],
  },
  {
    by: 11, ago: 92, text: '周末看展,先看这一场。票根拍照发我,换一杯手冲。', forward: ['party', '看展搭子'], community: '周末去看展', likes: 16,
    comments: [[13, '我在展厅第二面墙那里等你们']],
  },
  {
    by: 21, ago: 97,
    article: {
      title: '一束花怎样多活七天',
      text: `
        花不难养,难的是记得给它换水。
        # 带回家的第一件事
        - 斜着剪掉两厘米,在水里剪更好
        - 泡在水里的叶子全部摘掉
        - 离水果远一点,苹果会让它们老得更快
        !flowers
        # 之后的每一天
        水换勤一点,瓶子洗干净。花头低下来的时候,用纸包住枝干,泡一个小时深水,它会重新抬起头。
        如果还是谢了,就把花瓣留下来,夹在你正在读的那本书里。`,
    },
    pictures: ['flowers'], likes: 20, comments: [[12, '原来是苹果的错!'], [22, '书里的花瓣,已经攒了半本']],
  },
  {
    by: 32, ago: 101, text: '今天在珊瑚上方漂了四十分钟,什么也没做。工作日志写的是:观察。', pictures: ['sea', 'sea'], size: [1000, 1000],
    place: '较场尾海滩', likes: 30, comments: [[20, '我也想有这样的工作日志']],
  },
  {
    by: 18, ago: 106, text: '剧场缺一把椅子,要旧的、会响的。不是坏掉的那种响,是有故事的那种响。', pictures: ['theatre'], place: '东郊记忆', likes: 18,
    comments: [[26, '书店里有一把,坐下去会叹气', [18, '就是它!']]],
  },
  {
    by: 8, ago: 112, text: '配方公开:15克豆,240克水,92度,两分半。剩下的交给天气。', pictures: ['coffee', 'coffee', 'coffee'], community: '手冲研究所',
    place: '五道营胡同', likes: 16, comments: [[3, '北京的天气和上海的天气,味道真的不一样'], [26, '西安也试了,偏酸']],
  },
  {
    by: 9, ago: 118, text: '飞盘队招新视频,导演是路过的一阵风。', link: ['飞盘有时:三分钟看懂我们在跑什么', '视频', 'https://example.com/frisbee'],
    community: '飞盘有时', likes: 15,
  },
  {
    by: 27, ago: 124, text: '录了一小段昨晚的即兴,耳机听。', link: ['Blue in the Rain (Live at the Bund)', '音乐', 'https://example.com/blue-in-the-rain'],
    likes: 15, comments: [[5, '第二分钟那个转调,我鼓掌了'], [24, '配星空循环了一晚上']],
  },
  {
    by: 6, ago: 130, text: '开窑。十二只碗,活下来十一只。第十二只裂成了很好看的两半,打算拿来种苔藓。', pictures: ['pottery', 'pottery', 'pottery', 'pottery'],
    community: '泥巴与釉', place: '象山艺术公社', likes: 23, comments: [[21, '苔藓我来配'], [19, '想要那两半']],
  },
  {
    by: 5, ago: 136, text: '推荐这位店主,她的碗会让你想好好吃饭。', forward: ['user', '6'], likes: 11,
  },
  {
    by: 20, ago: 141, text: '跑完看了这条,突然不累了。', forward: ['dynamic', '净滩日的成果'], likes: 8,
  },
]
