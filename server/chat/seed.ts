/*
 * Plays a short script of demo conversations into the chat, one sendText call per row, from the
 * oldest row to the newest. After each message the writer's own copy of that chat is marked read.
 */
import { sendText } from './chat'
import type { Core } from '../core'
import { people } from '../user/people'

/** Minutes ago, who, to whom, what. People are numbered as their demo phones are. */
const lines = `
2890|1|2|欢迎来到Velmora~ 有任何问题都可以在这里找我
2885|2|1|好的,谢谢小助手!
1620|3|2|阿澈,周六的徒步还有位置吗?
1615|2|3|还有两个,要帮你留一个吗
1612|3|2|要!需要自己带登山杖吗
1608|2|3|不用,我这边有多的。记得带够水,鞋子防滑就行 [thumbs up]
1604|3|2|收到 [smiling face with hearts]
1440|4|3|小满,周五桌游局三缺一,来不来?
1431|3|4|什么游戏呀,太烧脑的我不行 [tears of joy]
1429|4|3|新手友好,规则五分钟就讲完
700|5|2|你上次拍的日出能发我一张吗?想做新歌封面
690|2|5|当然可以,晚点整理好原图发你
310|8|3|新到了一支瑰夏,周末来店里喝一杯?
180|6|4|陶艺课改到周日下午两点啦,别跑空
95|5|2|今晚Livehouse有演出,给你留了票 [guitar]
42|9|2|队长!飞盘队服做好了,周末来领
`

export const seedChats = (core: Core) => {
  for (const line of lines.trim().split('\n')) {
    const [ago, from, to, text] = line.split('|') as [string, string, string, string]
    // Numbers start at 1 and the array at 0, so "1" is people[0]; a number past its end would
    // throw here.
    const [writer, reader] = [from, to].map((number) => people[Number(number) - 1].userId)
    // "2890" lands 173,400,000 ms before now.
    sendText(core, { from: writer, to: reader, text, at: core.now() - Number(ago) * 60_000 })
    // Whoever answers has read what came before.
    core.db.run('update chatCopy set isUnread = 0 where userId = ? and targetId = ?', writer, reader)
  }
}
