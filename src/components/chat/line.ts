import type { LocalMessage } from '@contracts/chat'
import type { SharedMessageType } from '@contracts/share'
import { overflowText } from '@/common/filters'
import { RongIMEmoji } from '@/platform/emoji'
import { table } from '@/runtime/table'

const previews = table<string>({
  'RC:ImgMsg': '[图片]',
  'RC:HQVCMsg': '[语音]',
  'QVT:NewParty': '「分享了一个Velmora子」',
  'QVT:User': '「用户主页分享」',
  'QVT:Article': '「动态分享」',
  'QVT:Promote': '「推广分享」',
  'QVT:ZorviCard': '「Zorvi卡邀请」',
  'QVT:PartyWish': '「聊天室分享」',
  'QVT:Community': '「分享给你一个社群」',
  'QVT:JiHuoCommunity': '「邀请你加入社群」',
  'QVT:Site': '「分享了站点」',
  'QVT:PinTuan': '「分享了拼团」',
} satisfies Record<SharedMessageType | 'RC:ImgMsg' | 'RC:HQVCMsg', string>)

/** What a message reads like in one line. */
export const lineOf = ({ messageType, content }: Pick<LocalMessage, 'messageType' | 'content'>, length = Infinity) => {
  const isText = messageType === 'RC:TxtMsg'
  if (!isText && messageType !== 'RC:GrpNtf') return previews[messageType] ?? ''
  const words = content.replace(/[\n\r↵]+/g, ' ')
  return overflowText(isText ? RongIMEmoji.symbolToEmoji(words) : words, length)
}
