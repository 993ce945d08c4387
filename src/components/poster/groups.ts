import type { PinTuanInfo } from '@contracts/party'
import { communityApi } from '@/api/communityApi'
import { addressCity, getMomentDate } from '@/common/utils'
import { getConfigParams } from '@/store/state'
import type { SharedCommunity } from '../sharePop/kinds'
import { at, avatar, bar, block, code, drawPoster, line, picture, widthOf } from './draw'

const white = { size: 28, color: '#ffffff', isCentred: true }

export const communityPoster = async ({ communityId }: SharedCommunity) => {
  const [params, community] = await Promise.all([getConfigParams(), communityApi.getCommunityForwardInfo(communityId)])
  if (!community) throw new Error('the community is gone')
  return drawPoster('/static/img/community/poster.png', 750, 1000, [
    avatar(at(310, 95), community.avatar, 130, 4),
    line(at(375, 256), community.name, { ...white, size: 50 }, 650),
    code(at(175, 380), params['community.homepage.h5.url'] + communityId, 400),
    line(at(375, 867), '扫描二维码图案', white),
    line(at(375, 920), '关注社群最新动态', white),
  ])
}

const placeAndDate = ({ addressType, address, startTime }: PinTuanInfo) => {
  if (addressType !== 'online' && !address) return ''
  return (addressType === 'online' ? '线上' : addressCity(address)) + getMomentDate(startTime)
}

export const groupPoster = async (group: PinTuanInfo) => {
  const params = await getConfigParams()
  const opener = group.memberList?.[0]
  const price = `￥${group.price}`
  const dark = { size: 32, color: '#080808' }
  const isKnown = opener?.sex === 'female' || opener?.sex === 'male'

  return drawPoster('/static/img/party/pintuan.png', 750, 1301, [
    picture(at(44, 40), '/static/img/party/ticket.png', 662, 272),
    picture(at(77, 72), group.resourceList?.[0]?.url, 120, 120, { radius: 20, instead: '/static/party_list_default.png' }),
    block(at(219, 74), group.subject, { size: 28, color: '#080808', width: 450, lines: 2 }),
    line(at(219, 165), placeAndDate(group), { size: 24, color: '#9F9F9F' }, 450),
    line(at(89, 254), price, { size: 32, color: '#9F9F9F' }, 300),
    bar(at(89, 270), widthOf(price, dark), 3, ['#9F9F9F']),
    line(at(400, 254), `拼团价 ￥${group.groupPrice}`, dark, 280),
    avatar(at(222, 379), opener?.avatar, 120, 4),
    isKnown && picture(at(315, 472), `/static/img/common/sex_${opener.sex}.png`, 26, 26, { radius: 13, edge: 2 }),
    picture(at(410, 379), '/static/img/party/tmbg.png', 120, 120),
    line(at(375, 558), opener?.nickname ?? '', { ...white, size: 32 }, 600),
    line(at(375, 608), '邀请你参与拼团', { ...white, size: 32 }),
    code(at(97, 669), params['party.group.homepage.h5.url'] + group.groupId, 556, true),
    avatar(at(310, 882), opener?.avatar, 130, 8),
  ])
}
