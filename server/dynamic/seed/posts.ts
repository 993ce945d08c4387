import type { DynamicPrivacy, ForwardType } from '@contracts/dynamic'
import type { Theme } from '../../art'
import type { icons } from '../../art'

/** Who says what, and who answers; people are numbered as their demo phones are. */
export type Remark = [person: number, text: string, ...replies: [person: number, text: string][]]

export interface DemoPost {
  by: number
  /** Hours ago. */
  ago: number
  text?: string
  pictures?: Theme[]
  size?: [width: number, height: number]
  isFilm?: boolean
  link?: [title: string, icon: keyof typeof icons, address: string]
  /** Paragraphs; "# " begins a heading, "- " an entry of a list, "!" a picture of that theme. */
  article?: { title: string; text: string }
  /** A person's number, or how the party, community, site, wish or post begins. */
  forward?: [type: ForwardType, what: string]
  community?: string
  /** Only its members find it. */
  isInside?: boolean
  privacy?: DynamicPrivacy
  place?: string
  likes?: number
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
    forward: ['party', '九溪'], community: '城市徒步俱乐部', likes: 31,
    comments: [
      [16, '南京坐高铁过来赶得上集合吗?', [2, '七点前的车就可以,我等你到八点四十']],
      [30, '已报名,云朵收藏家今天想收藏水花'],
    ],
  },
  {
    by: 5, ago: 2.3,
    text: '新歌写到第二段卡住了,先去楼下淋了一会儿雨。雨没有给我答案,但给了我一个前奏。',
    likes: 42,
    comments: [[27, '前奏什么调?我带贝斯来', [5, '降E,晚上八点排练室见']], [10, '这句话可以直接当歌词了']],
  },
  {
    by: 13, ago: 3.1,
    text: '最后一卷Portra 400,留给了这个傍晚。',
    pictures: ['landscape', 'city', 'sea', 'landscape', 'cycling', 'city', 'flowers', 'sea', 'landscape'],
    place: '华侨城创意园', likes: 57,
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
    pictures: ['pottery'], community: '泥巴与釉', likes: 38,
    comments: [[19, '我的那只现在装钥匙,特别合适'], [12, '原来要数三下!我都是屏住呼吸']],
  },
  {
    by: 18, ago: 5.2, text: '有人想组一个完全不准备的周末吗?具体做什么,见面再说。', likes: 15,
    comments: [[9, '我负责迟到'], [25, '我负责带零食', [18, '很好,剧组齐了']], [31, '规则设计师路过:没有规则也是规则']],
  },
  {
    by: 2, ago: 6.4, text: '凌晨四点的营地,火还没灭。声音打开,能听见柴在说话。', isFilm: true, place: '龙井村', likes: 64,
    comments: [[24, '头顶那片天我认得,下次一起', [2, '等你挑个没有月亮的周末']], [3, '已经循环了五遍']],
  },
  {
    by: 10, ago: 7.8, text: '整理了一份适合一个人走的胡同散步路线,雨天也能走。',
    link: ['胡同散步地图:七段不赶路的下午', '地图', 'https://example.com/hutong-walk'], likes: 29,
    comments: [[8, '第三段的终点就是我店门口,故意的吧', [10, '写散步路线的人也要喝咖啡']]],
  },
  {
    by: 4, ago: 9, text: '介绍一下我们桌游夜最安静也最会赢的人。', forward: ['user', '31'], community: '周五桌游夜', likes: 12,
    comments: [[31, '低调,低调'], [25, '他上周赢了我四局!四局!']],
  },
  {
    by: 8, ago: 10.5, text: '杯测会的笔记都收进这个社群了,想认真喝一杯咖啡的人可以来坐坐。',
    forward: ['community', '手冲研究所'], likes: 21,
  },
  {
    by: 21, ago: 12, text: '周三换花日。今天是洋桔梗,配了两枝尤加利。',
    pictures: ['flowers', 'flowers'], size: [900, 1200], place: '永庆坊', likes: 47,
    comments: [[12, '每周三都在等这条'], [17, '光是看着就松了一口气']],
  },
  {
    by: 15, ago: 14, text: '试了十一家,终于找到一家不会偷偷减辣的。地址在图里,自己放大。',
    pictures: ['food', 'food', 'food', 'food'], place: '太古里', likes: 53,
    comments: [[29, '重庆人表示需要亲自鉴定', [15, '来,我请,你买单'], [29, '?']], [28, '有素锅吗', [15, '有,还挺香']]],
  },
  {
    by: 27, ago: 16, text: '周五的老地方,换了新的钢琴手。想听什么可以在评论里点,我挑三首。',
    forward: ['party-session', 'Luna'], community: '不插电音乐会', likes: 33,
    comments: [[5, 'Misty!'], [13, '想听一首慢到能拍长曝光的']],
  },
  {
    by: 2, ago: 18, text: '手里还有几张卡,送给愿意一直出门走走的人。', forward: ['zorvi-card', '0'], likes: 24,
    comments: [[23, '我愿意,我天天出门']],
  },
  {
    by: 20, ago: 20, text: '十公里,比上个月快了四分钟。慢一点,真的也会到。', pictures: ['running'], community: '晨跑小分队',
    place: '深圳湾公园', likes: 36, comments: [[7, '配速稳得像节拍器'], [32, '路过的海獭为你鼓掌']],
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
    pictures: ['reading'], community: '一页书房', likes: 44,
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
    pictures: ['sea', 'sea', 'sea'], place: '较场尾海滩', likes: 71,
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
]
