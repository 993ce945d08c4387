/*
 * Draws a portrait on a 400 by 400 field from back to front, as later shapes cover earlier ones.
 * The number itself settles the ground colour and the length of hair; the other choices come from
 * the sketch's random stream. The same number with a sketch in the same state therefore gives the
 * same face.
 */
import type { Sketch } from './draw'

const grounds = ['#f6c9b0', '#f7dd9c', '#b9dcc9', '#a9cfe6', '#d3c4e8', '#f2b8c0', '#c9dba6', '#e8d3b8']
const skins = ['#f8d9bf', '#f4cfae', '#f1c7a3', '#e6b48d']
const hairs = ['#2a211f', '#3d2b24', '#1f2430', '#5a3a28', '#2b2533', '#7a4f36']
const clothes = ['#ef6f5e', '#3f9f8f', '#4a78c2', '#f5b83d', '#fffaf0', '#5d5470', '#e58fa8', '#39506b']

/** A head and shoulders; even numbers wear their hair short. */
export const face = (sketch: Sketch, number: number) => {
  // The order of these draws is part of the result: one more call in between would change the
  // faces already known by their numbers.
  const skin = sketch.pick(skins)
  const hair = sketch.pick(hairs)
  const top = sketch.pick(clothes)
  // From 0 to 3, an index into whichever hair lists apply, so each of them must keep four entries.
  const style = Math.floor(sketch.random() * 4)
  const isShort = number % 2 === 0

  // 3 and 8 share no factor, so eight numbers in a row get eight different grounds; number 5 gives
  // 15 % 8, the last one.
  sketch.box(0, 0, 400, 400, grounds[(number * 3) % grounds.length]).circle(330, 70, 130, '#ffffff', 'opacity=".18"')
  // Long hair is painted before shoulders and head, so it falls behind them; only its fringe comes
  // later, on top.
  if (!isShort) {
    const long = [
      'M96 190Q90 74 200 70T304 190Q310 300 320 336H80Q90 300 96 190Z',
      'M100 180Q96 72 200 72T300 180Q304 236 286 262H114Q96 236 100 180Z',
      'M104 180Q100 74 200 74T296 180L300 220H100Z',
      'M92 200Q84 74 200 68T308 200Q330 250 300 290Q310 330 280 346H120Q90 330 100 290Q70 250 92 200Z',
    ]
    sketch.shape(long[style], hair)
    if (style === 2) sketch.circle(200, 58, 40, hair)
  }
  sketch
    .shape('M40 400Q48 300 150 292H250Q352 300 360 400Z', top)
    .shape('M164 236H236V296Q200 336 164 296Z', skin).shape('M164 262Q200 290 236 262V276Q200 304 164 276Z', '#000000', 'opacity=".08"')
    .circle(116, 190, 17, skin).circle(284, 190, 17, skin)
    .shape('M118 168Q118 92 200 92T282 168V190Q280 270 200 272T118 190Z', skin)
  if (isShort) {
    // Painted after the skin, because it has to cover the top of the head and the edge of the
    // forehead.
    const short = [
      'M108 176Q94 72 200 66Q310 70 292 176Q284 140 262 128Q200 146 146 124Q118 140 108 176Z',
      'M108 182Q92 96 150 76Q230 40 276 90Q308 116 292 182Q284 150 268 134Q210 130 166 110Q140 142 124 142Q112 156 108 182Z',
      'M110 170Q104 78 200 74T290 170Q280 128 200 126T110 170Z',
      'M106 180Q84 120 128 92Q140 58 184 72Q220 44 254 76Q304 84 294 180Q286 148 270 140Q240 150 214 132Q180 152 146 134Q116 146 106 180Z',
    ]
    sketch.shape(short[style], hair)
  } else {
    const fringe = [
      'M112 186Q108 84 200 82T288 186Q276 134 212 112Q160 150 112 186Z',
      'M112 176Q112 84 200 82T288 176Q282 150 272 148H128Q118 150 112 176Z',
      'M112 178Q108 88 200 84T288 178Q270 122 200 116T112 178Z',
      'M112 190Q104 84 200 80T288 190Q280 140 200 108Q130 136 112 190Z',
    ]
    sketch.shape(fringe[style], hair)
  }
  sketch
    .circle(164, 194, 7.5, '#2b2320').circle(236, 194, 7.5, '#2b2320')
    .line('M150 172Q164 164 177 171M223 171Q236 164 250 172', hair, 5)
    .line('M197 206Q194 218 202 219', '#000000', 4, 'opacity=".2"')
    .line(sketch.pick(['M178 236Q200 254 222 236', 'M182 238Q200 248 218 238', 'M180 236Q206 252 222 232']), '#a8483f', 6)
    .circle(142, 220, 14, '#ef6f5e', 'opacity=".22"').circle(258, 220, 14, '#ef6f5e', 'opacity=".22"')
  // About three faces in ten wear glasses, with the rims centred on the eyes at 164 and 236. The
  // draw is used up either way, so the next one doesn't depend on the outcome.
  if (sketch.random() < 0.3) {
    sketch.circle(164, 194, 25, 'none', 'stroke="#3a3340" stroke-width="5"').circle(236, 194, 25, 'none', 'stroke="#3a3340" stroke-width="5"')
      .line('M189 192Q200 186 211 192', '#3a3340', 5)
  }
  if (sketch.random() < 0.4) sketch.line('M150 294Q200 344 250 294', '#ffffff', 9, 'opacity=".6"')
}
