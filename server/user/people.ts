import { table } from '@/runtime/table'
import { professionId, tagsOf } from '../config/config'
import { addressOf, places } from '../map/places'
import { regionOf } from '../map/regions'
import type { User } from './user'

/** nickname, sex, birthday, profession, occupation, home place, tags, one line about themselves */
const lines = `
Velmora小助手|female|1996-05-12|运营|客服|外滩|靠谱 乐观|有任何问题都可以来找我聊
山野阿澈|male|1992-03-18|导游|户外领队|断桥残雪|徒步 露营 摄影|周末不在家,就在去山里的路上
林小满|female|1997-06-06|产品经理|产品设计师|武康大楼|咖啡 看展 阅读|收集好喝的咖啡和有趣的人
陈一粟|male|1994-11-02|软件开发|后端工程师|上生·新所|桌游 科幻片 慢热|德式策略爱好者,欢迎带我飞
苏打绿洲|female|1999-01-24|音乐人|独立音乐人|巨鹿路758号|民谣 Livehouse 话痨|唱歌的时候最像自己
周末的陶土|female|1990-09-15|店主|陶艺老师|象山艺术公社|陶艺 手作 慢热|在拉坯机前待一下午就很好
老钱跑山|male|1985-12-08|摄影师|纪录片摄影|香山公园|跑步 徒步 摄影|第12个全马准备中
阿布咖啡|male|1991-07-30|咖啡师|咖啡师|五道营胡同|咖啡 爵士 好奇心重|今天喝耶加还是瑰夏
程橙橙|female|2000-04-19|学生|研究生|大学路创智天地|飞盘 剧本杀 社牛|别叫我姐姐,叫我队长
Momo在路上|female|1995-08-21|编辑|自由撰稿|什刹海|写作 看展 民谣|写城市,也写城市里的人
顾北|male|1993-02-11|建筑师|建筑师|徐汇滨江绿地|骑行 摄影 看展|用脚步丈量街区
夏至未至|female|1998-06-21|会计|审计|莲花山公园|瑜伽 烘焙 乐观|把日子过成一块刚出炉的面包
胶片先生|male|1989-10-05|摄影师|摄影师|华侨城创意园|摄影 文艺片 完美主义|只剩最后一卷Portra 400
桃子乌龙|female|2001-03-03|导演|短片导演|三里屯太古里|文艺片 茶 好奇心重|今年要拍完第三支短片
徐大熊|male|1988-01-17|厨师|厨师|太古里|火锅 精酿 探店|吃这件事,我是认真的
江左|male|1996-09-09|教师|历史老师|老门东|阅读 徒步 随遇而安|带你走一遍城墙
南风知意|female|1994-04-26|心理咨询师|心理咨询师|东山口|阅读 瑜伽 靠谱|倾听是一种天赋,也是练习
KK不打烊|male|1997-12-31|自由职业|剧场演员|东郊记忆|剧本杀 社牛 摇滚|人生如戏,全靠演技
小鹿斑比|female|1999-10-10|插画师|插画师|良渚文化村|手作 看展 社恐|画画的时候不太说话
李等等|male|1990-05-28|数据分析|数据分析师|深圳湾公园|跑步 游泳 科幻片|慢一点,也会到
许愿星球|female|1995-02-14|花艺师|花艺师|永庆坊|手作 烘焙 乐观|每周三换一束花
沈漫|female|1992-08-08|编辑|编辑|静安公园|阅读 写作 古典|把书读厚,再读薄
阿凯不凯|male|1998-07-07|健身教练|健身教练|花城广场|攀岩 飞盘 社牛|来岩馆找我,第一次我教你
野生观星人|male|1991-11-11|研究员|天文馆研究员|紫金山|露营 摄影 纪录片|等一场没有云的夜晚
小柚子|female|2002-05-05|学生|大学生|光谷广场|桌游 剧本杀 话痨|狼人杀从来没赢过
赵见山|male|1987-06-15|创业者|创业者|大雁塔北广场|茶 阅读 随遇而安|做一间小小的书店
Luna Chen|female|1996-01-08|音乐人|爵士歌手|外滩|爵士 咖啡 Livehouse|每周五晚在老地方唱歌
何不食肉|male|1993-03-21|厨师|素食厨师|断桥残雪|素食 瑜伽 茶|蔬菜比你想的有意思
北纬三十|male|1995-10-24|律师|律师|洪崖洞|骑行 火锅 靠谱|骑车去吃火锅是重庆人的浪漫
云朵收藏家|female|1997-09-27|导游|旅行策划|宽窄巷子|徒步 摄影 乐观|已收藏 1024 朵云
白夜行舟|male|1994-12-12|设计|游戏策划|TIT创意园|桌游 剧本杀 好奇心重|设计规则,也打破规则
一只海獭|female|2000-08-18|研究员|海洋生物研究员|较场尾海滩|游泳 纪录片 社恐|海里见
`

const realNames = `沈静 周澈 林满 陈粟 苏雨 吴桐 钱国强 何布 程晨 莫晓 顾北 夏宁 高远 陶然 徐勇 江衡 南知意 孔凯 陆斑 李等 许愿 沈漫 凌凯
  韩星 尤欣 赵见山 陈露娜 何素 北原 云舒 白航 海岩`.split(/\s+/)

/** What some tell of themselves at length. */
const stories = table<string>({
  山野阿澈: '<p>带队走了七年山路,最喜欢的还是城市边上那些没名字的小山。</p><p>报名前先问自己三件事:<b>鞋合不合脚</b>、水够不够、愿不愿意慢一点。</p>',
  林小满: '<p>白天画原型,晚上找咖啡馆。</p><ul><li>想认识:愿意为一杯好咖啡绕路的人</li><li>在学:拉花,目前只会一颗歪的心</li></ul>',
  苏打绿洲: '<p>写歌、唱歌,偶尔把朋友的故事写进第二段副歌。</p><p>演出后不急着走,欢迎来聊天。</p>',
  程橙橙: '<p>飞盘队队长,研究生第三年。</p><p>不会扔也没关系,第一次来的人由我负责。</p>',
})

/** Reviews of their name and as hosts that are not as most people's; hosts are members. */
const unverified: Record<number, string> = { 15: '1', 19: '-1', 31: '1' }
const hosts: Record<number, string> = { 1: '2', 6: '2', 16: '1', 21: '-1' }

const minute = 60_000

export type Person = Partial<User> & Pick<User, 'userId' | 'nickname'> & { idle: number }

/** Ids and phones follow the position: 13800000001 is the first person, and so on. */
export const people: Person[] = lines.trim().split('\n').map((line, index) => {
  const [nickname, sex, birthday, profession, occupation, home, tags, textIntroduce] = line.split('|')
  const number = index + 1
  const place = places.find(({ name }) => name === home)!
  const address = addressOf(place)
  const realState = index % 4 === 3 ? (unverified[index] ?? '0') : '2'
  return {
    userId: String(1_000_000_000_000_000_000n + BigInt(number * 2 - 1)),
    phone: String(13_800_000_000 + number),
    avatar: `/local/art/avatar/${number * 2 + Number(sex === 'female')}.jpg`,
    cover: `/local/art/landscape/${number}.jpg`,
    describeHtml: stories[nickname] ?? '',
    nickname, sex: sex as User['sex'], birthday, occupation, textIntroduce, address,
    professionId: professionId(profession),
    ...tagsOf('name', tags.split(' ')),
    regionId: regionOf(address),
    hometownId: regionOf(address),
    latitude: place.latitude + ((number * 37) % 50 - 25) / 5000,
    longitude: place.longitude + ((number * 53) % 50 - 25) / 5000,
    marriage: index % 3 ? '' : 'unmarried',
    realName: realState === '2' ? realNames[index] : '',
    realState,
    masterState: hosts[index] ?? '0',
    zorviMember: Number(index % 5 === 1),
    idle: (index % 7) * 3 * minute,
  }
})
