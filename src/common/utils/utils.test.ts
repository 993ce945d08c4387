import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import { utils } from '.'

const now = new Date('2025-04-30T08:15:00+08:00').getTime()
const [second, minute, hour, day] = [1000, 60_000, 3_600_000, 86_400_000]

beforeEach(() => void vi.useFakeTimers({ now }))
afterEach(() => void vi.useRealTimers())

type Name = keyof typeof utils

/** Each case: the arguments, then the result. */
const check = (name: Name, cases: [args: unknown[], result: unknown][]) =>
  test.each(cases)(`${name}(%j) is %j`, (args, result) => {
    expect((utils[name] as (...args: unknown[]) => unknown)(...args)).toEqual(result)
  })

describe('values', () => {
  check('isNil', [[[undefined], true], [['null'], true], [['[object Object]'], true], [[0], false], [[' '], false]])
  check('isNumber', [[['12.5'], true], [['12px'], false], [[''], false], [[Infinity], false], [[[1]], false]])
  check('isObject', [[[null], false], [[[]], true], [[() => 0], true], [['a'], false]])
  check('isValidJSON', [[['{"a":1}'], true], [['{a}'], false], [[undefined], false]])
})

describe('what was typed, pasted or filled in', () => {
  check('typedPhone', [[['138 0000 0003'], '13800000003'], [['+86 138-0000-0003'], '13800000003'], [['008613800000003'], '13800000003'], [['１３８００００'], '1380000'], [['86'], '86']])
  check('typedId', [[['110101 1990 0307-751ｘ'], '11010119900307751x']])
  check('typedAccount', [[['+86 138 0000 0003'], '13800000003'], [[' a-1@b.example '], 'a-1@b.example'], [['12-'], '12-']])
  check('typedPrice', [[['￥1,234.50 元'], '1234.50'], [['１２．５'], '12.5'], [['1,2'], '1.2'], [['12.345'], '12.34'], [['1。5'], '1.5'], [['1.2.3'], '1.2'], [['12..5'], '12.5'], [['abc'], ''], [['.5'], '.5']])
  check('typedWhole', [[['12'], '12'], [['12.5'], '12'], [['1,234.5'], '1234'], [['.5'], '0'], [[''], '']])
})

describe('text', () => {
  check('trim', [[[' a b '], 'a b'], [[' a b ', 'left'], 'a b '], [[' a b ', 'all'], 'ab'], [[' a ', 'other'], ' a ']])
  check('checkHtmlFilter', [[['<p>&nbsp;</p>'], ''], [['<p class="x">你好 <b>啊</b></p>\n'], '你好 啊'], [[null], '']])
  check('htmlEncode', [[['<a href="x">\t\'&</a>'], '&lt;a href=&quot;x&quot;&gt;&nbsp;&nbsp;&apos;&&lt;/a&gt;'], [[''], '']])
  check('htmlDecode', [[['&lt;a href=&quot;x&quot;&gt;&nbsp;&nbsp;&apos;&'], '<a href="x">\t\'&']])
  check('overflowText', [[['你好世界', 2], '你好...'], [['你好', 2], '你好'], [['你好世界'], '你好世界'], [['你😀好', 2], '你😀...']])
  check('enterBR', [[['a\nb↵c'], 'a<br/>b<br/>c'], [[undefined], '']])
  check('getTwoSubString', [[['ab', 'abc'], true], [['b', 'abc'], false], [['', 'abc'], false]])
  check('checkSplit', [[['a,b,c', 2], 'a,b'], [['a,b', 0], 'a,b'], [['a,b', 9], 'a,b'], [['', 2], false]])
  check('random', [[[5, 5], 5], [[-1, 5], 0], [[6, 5], 0]])
  check('base64Decode', [[[utils.base64Encode('派对 100%?a=1')], '派对 100%?a=1']])

  test('a deep copy shares nothing that can change', () => {
    const source = { list: [{ n: 1 }], at: new Date(0), file: new Blob(['x']), none: null }
    const copy = utils.deepClone(source)
    expect(copy).toEqual(source)
    copy.list[0]!.n = 2
    copy.at.setTime(5)
    expect(source).toMatchObject({ list: [{ n: 1 }], at: new Date(0) })
    expect(copy.file).toBe(source.file)
  })
})

describe('links', () => {
  check('queryParams', [
    [[{ a: '', b: null, c: undefined }], ''],
    [[{ a: 0, b: false, c: 'x y' }], '?a=0&b=false&c=x y'],
    [[{ a: [1, 2] }], '?a[]=1&a[]=2'],
    [[{ a: [1, 2] }, false, 'indices'], 'a[0]=1&a[1]=2'],
    [[{ a: [1, 2] }, true, 'repeat'], '?a=1&a=2'],
    [[{ a: [] }, true, 'comma'], '?a='],
    [[{ a: [1] }, true, 'other'], '?a[]=1'],
    [[{ a: [] }], ''],
  ])
  check('getUrlKey', [
    [['name', 'x?id=1&name=%E5%BC%A0+三#top'], '张 三'],
    [['a', 'x?ba=1'], null],
    [['a', 'x?a=&b=1'], null],
    [['a', 'x?a=100%'], '100%'],
  ])
  check('urlToJSON', [[['x?a=1=2&b&c='], '{"a":"1","b":"","c":""}'], [['x'], '{}']])
  check('isWebSiteUrl', [
    [['https://a-b.cn/x'], true],
    [['http://localhost'], false],
    [['ftp://a.cn'], false],
    [['see http://a.cn'], false],
    [[null], false],
  ])
  check('getDomain', [
    [['https://m.shop.com/a.b/c'], 'shop.com'],
    [['https://m.shop.com'], 'shop.com'],
    [['https://m.shop.com?v=1.5'], 'shop.com'],
    [['shop'], 'shop'],
  ])
})

describe('dates', () => {
  check('formatDate', [
    [[''], ''],
    [[now + second], ''],
    [[now - 30 * second + 1], '刚刚'],
    [[now - 30 * second], '30秒前'],
    [[String(now - hour + 1)], '59分钟前'],
    [[now - day], '1天前'],
    [[now - 31 * day], '1月前'],
    [[now - 362 * day], '12月前'],
    [[now - 365 * day], '1年前'],
  ])
  check('formatDateList', [
    [[now - 29 * second], ''],
    [[now + hour], ''],
    [[now - 59 * hour], '21:15'],
    [[now - 61 * hour], '2025-04-27 19:15'],
    [[String((now - 59 * hour) / 1000)], '21:15'],
  ])
  check('transitionTimestamp', [
    [[now], '2025-04-30 08:15:00'],
    [[String(now / 1000), 'YYYY-MM-DD HH:MM'], '2025-04-30 08:15'],
    [[now / 1000, 'YYYY-MM-DD'], '1970-01-21'],
    [[now, 'MM-DD'], '04月30日'],
    [[now, 'MM'], '04'],
    [[undefined], ''],
  ])
  check('getWeekDay', [[['2025-05-04'], '周末'], [[now], '周三']])
  check('timediffHour', [
    [[now, now + 59 * minute], '59分钟'],
    [[now, now + 90 * minute], '1小时'],
    [['2025-04-30 10:00', '2025-05-02 09:00'], '1 天'],
  ])
  check('checkDateTwo', [[[5], '05'], [['05'], '05'], [[12], 12]])
  check('checkDateTwoS', [[['2025-4-30'], '2025-04-30']])
  check('GetSpecialDays', [[[2000], 29], [[1900], 28], [[2024], 29]])
})

describe('numbers', () => {
  check('numFormat', [
    [[1234.5], '1,234.50'],
    [['1234.567'], '1,234.56'],
    [[1_000_000], '1,000,000.00'],
    [[''], '0.00'],
    [[0.29], '0.29'],
    [[-0.5], '-0.50'],
    [[-0.001], '0.00'],
    [[-123456.789], '-123,456.78'],
    [['12345678901234567.89'], '12,345,678,901,234,567.89'],
    [[1.5e-7], '0.00'],
    [['面议'], '面议'],
  ])
  check('toPercent', [[[0.123], '12.3%'], [[0.05], '5.0%'], [[0.0005], '0.1%'], [[1.0005], '100.1%']])
  check('toPercentNumber', [[[0.07], '7%'], [[0.12345], '12.345%']])
  check('toNumberPercent', [[[7], 0.07]])
  check('getPelboToCash', [[[100, 3], '33.33'], [['1', '200'], '0.01'], [[0, 10], '0.00'], [[5, 0], '0.00']])
  check('getCashToPelbo', [[[1.005, 1], '1.01'], [[-1, 10], '0.00']])
})

describe('places', () => {
  const region = '广东省/深圳市/南山区/科苑路'
  check('addressCity', [
    [[region], '深圳市'],
    [[region, 1], '深圳市'],
    [[region, 2], '深圳市 · 南山区'],
    [[region, 100], '深圳市 · 科苑路'],
    [[region, 9], '深圳市 · '],
    [[''], ''],
  ])
  check('getAddressCitySplit', [
    [['广西壮族自治区南宁市青秀区民族大道'], '广西壮族自治区/南宁市/青秀区'],
    [['广东省/深圳市/南山区/科苑路'], '广东省/深圳市/南山区'],
    [['somewhere'], ''],
  ])
  check('getAddressCity', [[['somewhere'], null], [[''], '']])
  check('getDistance', [[[1000], '1000m'], [[1001], '1.0km'], [['1500'], '1.5km'], [[''], ''], [[0], '0m']])
})

describe('people', () => {
  check('checkMobile', [[['13800138000'], true], [['12800138000'], true], [['11800138000'], false], [['138001380001'], false]])
  check('checkEmail', [[['a.b-c@x-y.com.cn'], true], [['a@b'], false], [['a..b@c.cn'], false]])
  check('isIdCardNo', [
    [['110105194912310021'], true],
    [['110105194912000021'], false],
    [['110105194913310021'], false],
    [[null], false],
  ])
  check('idCard', [[['110105194900000021'], true], [['11010519491231002x'], false]])
  check('idNoFormatCheck', [
    [['11010519491231002x'], true],
    [['110105194912310021'], false],
    [['110105490230002'], false],
    [['110105491231002'], true],
    [['1101054912310'], false],
  ])
  check('getShengXiao', [[['31'], '羊'], [['30'], '狗'], [[2024], '龙'], [['1990-05-01'], '马'], [['199'], ''], [['abcd'], '']])
  check('getAstro', [
    [[1, 19], '魔羯'],
    [['01', '20'], '水瓶'],
    [[12, 22], '魔羯'],
    [[3, 20], '双鱼'],
  ])
  check('getAge', [[['1990-12-31'], 35], [['1990/1/1'], 35], [['1990-1/1'], 0], [['1990-02-30'], '']])
})

describe('pictures', () => {
  check('getReturnImageWidthHeight', [
    [['1000', '500', 600], { width: 600, height: 300 }],
    [[500, 1000, 600], { width: 300, height: 600 }],
    [[5, 5, 600], { width: 600, height: 600 }],
    [['', 'x', 600], { width: '', height: 'x' }],
  ])
})
