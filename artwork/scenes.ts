/** The larger pictures: empty states, covers, cards and the grounds of posters. */
import {
  accent,
  accentSoft,
  alert,
  amber,
  box,
  disc,
  faint,
  glyph,
  gold,
  good,
  ground,
  guest,
  ink,
  line,
  mark,
  night,
  path,
  peach,
  place,
  rose,
  soft,
  stroke,
  text,
  white,
  wordmark,
  zorvi,
  type Picture,
} from './kit'

/**
 * Goes into the last parameter of text(), which takes SVG attributes. The x of such a text is then
 * its middle: 375 centres a line on a poster 750 wide.
 */
const middle = 'text-anchor="middle"'
/**
 * Repeats the anchor because text() takes a single attribute string, so a centred heavy heading
 * needs both in one value.
 */
const bold = `${middle} font-weight="700"`

// Empty states: white things on one soft shape, with one touch of the accent.

const hill =
  'M26 176C10 128 44 108 66 78c22-32 58-56 104-44 32 8 42 26 72 34 44 12 66 56 50 96-8 22-28 34-58 34H70c-22 0-38-6-44-22z'
/**
 * SVG paints in the order of the markup, so the hill has to come first or it would cover the art.
 * Art is drawn on a grid 320 wide, with 160 as the middle. The hill ends at y 198; words add 40 to
 * the height, and the caption at y 250 falls in that strip. Without words the height stays 230 and
 * no text is written.
 */
const scene = (art: string, words = ''): Picture => ({
  width: 320,
  height: words ? 270 : 230,
  art: path(hill, ground) + art + (words ? text(words, 160, 250, 26, soft) : ''),
})
/**
 * The art is given in the sheet's own coordinates and moved along with it: the face that row()
 * puts at 28, 28 lands at 136, 76 on a sheet at 108, 48. Nothing clips the art, so it must fit the
 * width and height by itself.
 */
const paper = (x: number, y: number, width: number, height: number, art = '') =>
  box(x, y, width, height, 14, white, `stroke="${line}" stroke-width="2.5"`) + place(art, x, y)
/**
 * The radius is half the height of 9, which makes the ends fully round; change the two together.
 */
const bar = (x: number, y: number, width: number, fill = line) => box(x, y, width, 9, 4.5, fill)
/**
 * The point given is the centre of the plus, not a corner. The group reaches from x - 17 to x + 26
 * and from y - 8 to y + 29, so at 262, 62 it ends at x 288, inside the 320 of a scene.
 */
const sparks = (x: number, y: number) =>
  stroke(`M${x} ${y - 8}v16M${x - 8} ${y}h16`, peach, 4) +
  disc(x + 22, y + 22, 4, line) +
  disc(x - 14, y + 26, 3, peach)

/** A month's page, 130 wide and 122 high. */
const month = (chosen: number) =>
  paper(0, 10, 130, 112) +
  path('M1.5 46V24A12.5 12.5 0 0 1 14 11.5h102A12.5 12.5 0 0 1 128.5 24v22z', accent) +
  stroke('M36 3v18M94 3v18', ink, 7) +
  Array.from({ length: 12 }, (_, day) =>
    box(16 + (day % 4) * 26, 56 + Math.floor(day / 4) * 20, 18, 13, 5, day === chosen ? peach : '#ededf1'),
  ).join('')

/**
 * Made for a sheet 136 by 56: the face sits at half the height, and the longer bar ends at x 116,
 * which leaves 20 free on the right.
 */
const row = (face: string) => disc(28, 28, 14, face) + bar(54, 16, 62) + bar(54, 33, 40, '#f0f0f3')

/**
 * The entries are built while the module loads, so the helpers they call must stand above this
 * constant; a const used before its line has run throws. month() colours the day whose index it
 * gets, counted from 0 in rows of four: 6 is the third day of the second row, while 99 matches
 * none of the twelve and leaves the page plain. empty3 is drawn on the usual grid of 320 and
 * shrunk by 243 / 320, about 0.76.
 */
const states: Record<string, Picture> = {
  '/static/img/common/empty/logo.png': scene(
    stroke('M160 14v34', '#cfcfd7', 3.5) +
      path('M126 84a34 34 0 0 1 68 0z', accent) +
      disc(160, 87, 8, amber) +
      path('M130 92h60l24 42H106z', amber, 'opacity=".13"') +
      [1, -1]
        .map(
          (side) =>
            `<g transform="translate(160 0) scale(${side} 1)">` +
            stroke('M92 100l-6 52M86 152H54M84 154l6 38M58 154l-4 38', '#cfcfd7', 7) +
            '</g>',
        )
        .join('') +
      stroke('M160 146v44M138 191h44', '#cfcfd7', 7) +
      box(96, 132, 128, 15, 7.5, white, `stroke="${line}" stroke-width="2.5"`),
  ),
  '/static/img/common/empty/empty1.png': scene(
    paper(108, 48, 136, 56, row('#ededf1')) +
      paper(76, 92, 136, 56, row(peach)) +
      paper(108, 136, 136, 56, row('#ededf1')) +
      sparks(262, 62),
  ),
  '/static/img/common/empty/empty3.png': {
    width: 243,
    height: 207,
    art: place(
      path(hill, ground) +
        `<g transform="rotate(-8 120 120)">${paper(72, 62, 100, 112)}</g>` +
        `<g transform="rotate(7 190 120)">${paper(
          136,
          54,
          112,
          126,
          box(12, 12, 88, 74, 8, accentSoft) +
            disc(76, 32, 8, amber) +
            path('M12 78l26-30 20 20 12-11 30 24v-3a8 8 0 0 1-8 8H20a8 8 0 0 1-8-8z', peach) +
            bar(12, 100, 56),
        )}</g>` +
        sparks(274, 58),
      0,
      12,
      243 / 320,
    ),
  },
  '/static/img/common/empty/empty4.png': {
    width: 288,
    height: 149,
    art:
      path('M20 128c-8-34 20-44 42-66 26-26 60-46 104-34 26 7 34 20 58 26 38 10 56 46 44 74z', ground) +
      paper(66, 52, 66, 74) +
      paper(156, 52, 66, 74) +
      paper(
        106,
        26,
        76,
        100,
        box(12, 44, 20, 20, 5, '#ededf1') +
          box(44, 44, 20, 20, 5, '#ededf1') +
          path('M24 100V84a14 14 0 0 1 28 0v16z', peach) +
          box(12, 16, 52, 14, 7, accent),
      ) +
      box(78, 74, 14, 14, 4, '#ededf1') +
      box(196, 74, 14, 14, 4, '#ededf1') +
      stroke('M24 127.5h240', line, 3),
  },
  '/static/img/network/no_network.png': scene(
    path(
      'M104 158a36 36 0 0 1-3-72 52 52 0 0 1 98-16 44 44 0 0 1 18 88z',
      white,
      `stroke="${line}" stroke-width="2.5"`,
    ) +
      stroke('M126 106a50 50 0 0 1 68 0M140 122a30 30 0 0 1 40 0', '#cfcfd7', 8) +
      disc(160, 138, 6, '#cfcfd7') +
      stroke('M124 150l72-66', white, 18) +
      stroke('M124 150l72-66', accent, 8),
  ),
  '/static/no_date.png': scene(
    place(month(6), 95, 58) +
      place(
        path(
          'M0 0l30 12-13 5-5 13z',
          ink,
          `stroke="${white}" stroke-width="5" stroke-linejoin="round" paint-order="stroke"`,
        ),
        176,
        146,
        1.15,
      ),
    '请选择日期',
  ),
  '/static/img/party/empty10.png': scene(
    place(month(99), 66, 66) +
      stroke('M240 158h10a13 13 0 0 1 0 26h-10', peach, 7) +
      path('M184 146h58v26a22 22 0 0 1-22 22h-14a22 22 0 0 1-22-22z', accent) +
      stroke('M202 134c-6-7 6-10 0-18M222 134c-6-7 6-10 0-18', '#cfcfd7', 5),
  ),
  '/static/img/party/times.png': scene(
    stroke('M124 186l-9 12M196 186l9 12', ink, 9) +
      disc(116, 72, 18, peach) +
      disc(204, 72, 18, peach) +
      disc(160, 128, 66, white, `stroke="${line}" stroke-width="2.5"`) +
      disc(160, 128, 50, '#f7f7f9') +
      stroke('M160 96v32l22 14', ink, 8) +
      disc(160, 128, 7, accent) +
      sparks(262, 66),
  ),
  '/static/noover.png': scene(
    path(
      'M116 62h88c0 34-30 42-30 62s30 28 30 62h-88c0-34 30-42 30-62s-30-28-30-62z',
      white,
      `stroke="${line}" stroke-width="2.5"`,
    ) +
      path('M133 92h54c-8 12-20 18-25 28h-4c-5-10-17-16-25-28z', peach) +
      path('M128 180c4-18 20-22 32-34 12 12 28 16 32 34z', accent) +
      stroke('M106 60h108M106 188h108', ink, 11) +
      sparks(258, 78),
    '活动结束后开放评价',
  ),
  '/static/address_bg.png': scene(
    `<g stroke="${line}" stroke-width="2.5" stroke-linejoin="round">${path('M72 92l58-18v100l-58 18z', white)}${path('M130 74l60 18v100l-60-18z', '#f9f9fb')}
      ${path('M190 92l58-18v100l-58 18z', white)}</g>` +
      stroke('M84 160c26-4 32-34 62-28s34 26 88 4', '#dedee5', 5, 'stroke-dasharray="2 11"') +
      path('M160 146c-22-20-38-38-38-60a38 38 0 0 1 76 0c0 22-16 40-38 60z', accent) +
      disc(160, 86, 14, white),
  ),
  '/static/question.png': {
    width: 160,
    height: 130,
    art:
      place(glyph('bubble', 'none', 0, 0, 24, 0, '#ededf1'), 62, 38, 3.9) +
      place(glyph('bubble', 'none', 0, 0, 24, 0, accent), 0, -8, 4.7) +
      glyph('question', white, 28, 14, 54, 2.6) +
      disc(96, 80, 5, faint) +
      disc(112, 80, 5, faint) +
      disc(128, 80, 5, faint),
  },
  '/static/bg.png': scene(
    paper(
      90,
      44,
      140,
      150,
      box(14, 14, 112, 62, 8, accentSoft) +
        path('M14 68l32-30 22 20 14-12 44 30a8 8 0 0 1-8 0H22a8 8 0 0 1-8-8z', peach) +
        disc(102, 32, 8, amber) +
        bar(14, 90, 112) +
        bar(14, 108, 88) +
        bar(14, 126, 60, '#f0f0f3'),
    ) +
      place(
        path('M0 60l5-20L44 1a6 6 0 0 1 8.5 0l6.5 6.5a6 6 0 0 1 0 8.5L20 55z', ink) +
          path('M0 60l5-20 15 15z', peach),
        196,
        124,
        1.1,
      ),
  ),
}

// People at a table: covers, the head of the login page, promotion.

const seats = [
  guest('#4d48ab', 'short'),
  guest(amber, 'bun', '#e9b493', '#4a2f27'),
  guest(accent, 'long'),
  guest('#2f8f83', 'short', '#d99c78', '#1f1a1c'),
  guest(rose, 'bun', '#f6cdb4', '#6d4030'),
]
/**
 * Draws the wire as one quadratic curve and hangs six lamps on it, placed evenly about the middle.
 * A quadratic curve reaches only half way to its control point, so the control point lies 2 * sag
 * below y to make the wire dip by sag.
 */
const lamps = (width: number, y: number, sag: number) => {
  // This is the same curve as the wire, worked out at one point. With the control point half way
  // along, x grows evenly with part, and the drop is 4 * sag * part * (1 - part). For lamps(750,
  // 30, 46), part 0.42 gives x 315 and y about 74.8; the lowest point, at 0.5, is 76. A change to
  // the wire's path needs the same change here, or the lamps leave the wire.
  const at = (part: number) => [part * width, y + 4 * sag * part * (1 - part)]
  return (
    stroke(`M0 ${y}Q${width / 2} ${y + 2 * sag} ${width} ${y}`, night, 2, 'opacity=".35"') +
    [0.1, 0.26, 0.42, 0.58, 0.74, 0.9]
      .map((part, index) => {
        // below is the height of the wire at this lamp, not yet that of the lamp's centre.
        const [x, below] = at(part)
        // The drop of 9 is the lamp's radius of 8 plus half the wire's width of 2, so the lamp
        // touches the wire from below. Colours alternate, starting with amber at index 0.
        return disc(x, below + 9, 8, index % 2 ? white : amber)
      })
      .join('')
  )
}
/**
 * x and y are the top left corner. The cup is 22 wide at the rim, 16 at the foot and 30 high, so
 * its foot is at y + 30: from 122 it reaches 152, two units into the table top that starts at 150.
 * It must therefore be drawn after the table.
 */
const cup = (x: number, y: number, fill: string) => path(`M${x} ${y}h22l-3 30h-16z`, fill)

/** Five friends behind a long table; 620 wide and 250 high, centred. */
const company =
  [0, 4, 1, 3, 2]
    .map((seat, index) => place(seats[seat], 20 + index * 118, index % 2 ? 28 : 8, 1.1))
    .join('') +
  box(0, 150, 620, 26, 13, white) +
  box(24, 176, 572, 74, 0, '#fbe3d8') +
  cup(96, 122, '#ffe3a8') +
  cup(214, 122, '#d7ecff') +
  cup(392, 122, '#ffd3dc') +
  cup(506, 122, '#ffe3a8') +
  path('M268 150a42 30 0 0 1 84 0z', accent) +
  stroke('M310 118v-6', accent, 8)

/**
 * The company is 620 wide, which at 1.2 makes 744 and leaves 3 on either side of the 750. Its 250
 * of height become 300, so from y 212 the table runs 12 past the lower edge and no gap shows
 * beneath it.
 */
const cover = (wall: string, sun: string): Picture => ({
  width: 750,
  height: 500,
  scale: 1.2,
  art:
    box(0, 0, 750, 500, 0, wall) + disc(375, 290, 216, sun) + lamps(750, 30, 46) + place(company, 3, 212, 1.2),
})
/**
 * The middle guest is drawn after the two at the sides and so stands in front of them; the table
 * comes next and covers the lower part of all three. The sharing picture below spreads this object
 * and replaces width, height and art, so a further field set here, such as scale, would carry over
 * to it.
 */
const welcome: Picture = {
  width: 420,
  height: 260,
  art:
    disc(210, 130, 122, accentSoft) +
    place(seats[1], 43, 62, 1.1) +
    place(seats[0], 267, 62, 1.1) +
    place(seats[2], 145, 34, 1.3) +
    box(20, 190, 380, 22, 11, accent) +
    path('M48 212h324l-14 40a8 8 0 0 1-8 6H70a8 8 0 0 1-8-6z', accentSoft) +
    cup(142, 162, '#ffe3a8') +
    cup(258, 162, '#d7ecff'),
}

/**
 * Head and shoulders are centred on x 80, with 16 units of backdrop between them. The identity
 * cards take only the art and place it smaller: at 0.94 the square of 160 becomes about 150.
 */
const face = (backdrop: string, body: string, head: string): Picture => ({
  width: 160,
  height: 160,
  art:
    box(0, 0, 160, 160, 0, backdrop) +
    disc(80, 64, 30, head) +
    path('M22 160v-6a44 44 0 0 1 44-44h28a44 44 0 0 1 44 44v6z', body),
})

// Zorvi: one card in several sizes.

const shine = `<linearGradient id="shine" x2="1" y2="1"><stop stop-color="#f7dfb0"/><stop offset="1" stop-color="#d9a055"/></linearGradient>`
/**
 * Gives the dark ground with the gradients and the clip that go with it. A numeric radius makes an
 * even rounded box; a text is taken as the path of the whole outline and must already fit width
 * and height. The ids shine, night and card are fixed, so one picture can hold only one card
 * ground. Without member the colours turn greyer and the mark is white and fainter.
 */
const cardGround = (width: number, height: number, radius: string | number, member = true) => {
  // The same markup serves twice below, as the clip and as the visible ground, so the two outlines
  // cannot drift apart. A clip uses only the geometry; the fill matters for the second use.
  const shape =
    typeof radius === 'number' ? box(0, 0, width, height, radius, 'url(#night)') : path(radius, 'url(#night)')
  // The mark grows with the card's height and is set from its right edge: at 560 by 340 it goes to
  // x 203, y -40.8, at a scale of about 4.36. As it starts above the card, the clip is needed to
  // cut off what stands out.
  return `<defs>${shine}<linearGradient id="night" x2="1" y2="1"><stop stop-color="${member ? '#3b3436' : '#4a4853'}"/>
    <stop offset="1" stop-color="${member ? '#1c181d' : '#2c2a33'}"/></linearGradient><clipPath id="card">${shape}</clipPath></defs>${shape}
    <g clip-path="url(#card)" opacity="${member ? 0.13 : 0.07}">${place(mark(member ? gold : white), width - height * 1.05, -height * 0.12, height / 78)}</g>`
}
/**
 * Logo and title are set in fractions of the size, so one layout serves every format: at 505 by
 * 247 the title stands at x 43.4, y 170.4 with a size of 28.4. The logo's fill, url(#shine), is
 * defined by cardGround(), which must stay in the same art. What comes in more is not scaled and
 * has to be written for the card's real size.
 */
const zorviCard = (width: number, height: number, radius: string | number = 24, more = ''): Picture => ({
  width,
  height,
  art:
    cardGround(width, height, radius) +
    place(zorvi('url(#shine)', 3.2), width * 0.08, height * 0.2, height / 105) +
    text('会员卡', width * 0.08 + 3, height * 0.69, height * 0.115, '#d8c3a0', '') +
    more,
})
/**
 * Outline for a card of exactly 505 by 247, the numbers built into the path; another size needs
 * another path. It goes to zorviCard() in place of a radius.
 */
const corner = (own: boolean) => {
  // Only the top corners differ: own puts the tight radius of 4 at the right, otherwise it is at
  // the left.
  const [left, right] = own ? [24, 4] : [4, 24]
  // Runs clockwise from the end of the top left corner. Each corner is a relative quarter arc
  // whose end point equals its radius, so a radius has to change in the arc and in the straight
  // line before it: with own, the top edge stops at 501 and the arc ends at 505, 4.
  return `M${left} 0H${505 - right}a${right} ${right} 0 0 1 ${right} ${right}V223a24 24 0 0 1-24 24H24a24 24 0 0 1-24-24V${left}a${left} ${left} 0 0 1 ${left}-${left}z`
}
/**
 * Coordinates fit the 505 by 247 card only. Four full-width characters of 24 take 96, from x 40 to
 * 136, so the arrow at 146 follows with a gap of 10; longer words would run into it.
 */
const invitation = text('点击激活', 40, 212, 24, gold, '') + stroke('M146 196l7 7-7 7', gold, 3)

/**
 * Card 0 has its tight corner at the top left and card 1 at the top right. The last two entries
 * are bare grounds without logo or title, and zvk_card_0 takes the greyer colours by passing false
 * for member.
 */
const zorviCards: Record<string, Picture> = {
  '/static/img/common/zorviCard-0.png': zorviCard(505, 247, corner(false), invitation),
  '/static/img/common/zorviCard-1.png': zorviCard(505, 247, corner(true), invitation),
  '/static/img/common/zorviCard-3.png': zorviCard(688, 247),
  '/static/img/common/zorviCard.png': zorviCard(560, 340),
  '/static/img/common/zorviCard-active1.png': zorviCard(560, 340),
  '/static/img/my/card-zvk.png': zorviCard(300, 182, 16),
  '/static/img/my/zvk_card_1.png': { width: 690, height: 260, art: cardGround(690, 260, 28) },
  '/static/img/my/zvk_card_0.png': { width: 690, height: 260, art: cardGround(690, 260, 28, false) },
}

// Identity

const identity = (words: string, art: string): Picture => ({
  width: 600,
  height: 380,
  scale: 1.2,
  art:
    box(0, 0, 600, 380, 24, '#f2f4f9') +
    art +
    disc(300, 170, 50, accent) +
    glyph('camera', white, 272, 141, 56) +
    text(words, 300, 276, 28, ink),
})
/**
 * The sign is path data in the scene's own coordinates, not relative to the shield, which spans x
 * 94 to 226 and y 44 to 202. The cross, for instance, runs from 140 to 180 and from 100 to 140,
 * around the middle at 160, 120.
 */
const verdict = (color: string, sign: string): Picture =>
  scene(
    path('M160 44l66 23v50c0 42-27 68-66 85-39-17-66-43-66-85V67z', color) +
      stroke(sign, white, 12) +
      sparks(262, 66),
  )

// Grounds that the app writes on. They leave the places of its own texts free.

const wash = (width: number, height: number, from: string, to: string) =>
  `<linearGradient id="wash" x2=".4" y2="1"><stop stop-color="${from}"/><stop offset="1" stop-color="${to}"/></linearGradient>` +
  box(0, 0, width, height, 0, 'url(#wash)')
/**
 * Layers the gradient, two large faint marks and then more, which therefore lies on top. The marks
 * take their size from the width and their height on the page from the height: at 750 by 1624 the
 * first goes to 210, -162.4 at about 6.8 times, the second to -262.5, 1006.9 at about 5.8. The
 * gradient's id is fixed, so more should not bring a second wash().
 */
const poster = (width: number, height: number, from: string, to: string, more = ''): Picture => ({
  width,
  height,
  scale: 1,
  art:
    wash(width, height, from, to) +
    `<g opacity=".07">${place(mark(white), width * 0.28, -height * 0.1, width / 110)}
    ${place(mark(white), -width * 0.35, height * 0.62, width / 130)}</g>` +
    more,
})
/**
 * Size scales the mark, the wordmark and the gap between them, while the small offsets stay fixed.
 * named(92, 92, 1.2) puts the mark at 84, 77 and the wordmark at 142.4, 88.
 */
const named = (x: number, y: number, size = 1) =>
  place(mark(white), x - 8, y - 15, 0.52 * size) +
  place(wordmark(white, 3.2), x + 42 * size, y - 4, size * 0.9)

/**
 * A stroke lies half on each side of its outline, so an edge of 2 needs the box moved in by 1 and
 * made 2 smaller; at 671 by 240 the box is 669 by 238 and the edge ends flush with the picture.
 * With an empty edge the box fills the picture and no stroke is set.
 */
const panel = (width: number, height: number, fill: string, radius = 24, edge = ''): Picture => ({
  width,
  height,
  art: box(
    edge ? 1 : 0,
    edge ? 1 : 0,
    width - (edge ? 2 : 0),
    height - (edge ? 2 : 0),
    radius,
    fill,
    edge && `stroke="${edge}" stroke-width="2"`,
  ),
})

/** A chat bubble's ground; the corner on the sender's side is almost square. */
const speech = (width: number, height: number, own: boolean): Picture => {
  // Own messages have the tight corner of 6 at the top right, the others at the top left; the two
  // lower corners stay at 24.
  const [left, right] = own ? [24, 6] : [6, 24]
  // Like corner(), but for a free size. For speech(480, 200, true) the top runs from x 24 to 474,
  // the right side from y 6 to 176 and the bottom back from x 456 to 24. Width and height must
  // leave room for the radii, or the straight parts run backwards.
  return {
    width,
    height,
    art: path(
      `M${left} 0H${width - right}a${right} ${right} 0 0 1 ${right} ${right}V${height - 24}a24 24 0 0 1-24 24H24a24 24 0 0 1-24-24V${left}a${left} ${left} 0 0 1 ${left}-${left}z`,
      own ? accentSoft : white,
    ),
  }
}

/**
 * Several entries depend on matching numbers. The ticket's notches span y 169 to 205, so its
 * dotted line lies at their middle, 187. On share_promoteBg the company starts at y 890 and is 250
 * * 1.24 = 310 high, ending at 1200, just where the dark box begins. On share_promote_zvk the gold
 * outline repeats the place, size and radius of the card, and both sit in one rotated group so
 * that they turn together.
 */
const grounds: Record<string, Picture> = {
  '/static/img/common/share__dynamicBg.png': poster(
    750,
    1624,
    '#342c33',
    '#17141a',
    box(60, 176, 630, 1272, 36, white, 'opacity=".05"') +
      named(92, 92, 1.2) +
      text('扫码查看活动', 109, 1322, 30, white, '') +
      text('有好局，等你来', 109, 1366, 24, '#c4c4c4', ''),
  ),
  '/static/img/common/dynamic.png': poster(
    750,
    1303,
    '#ef6a43',
    '#c9401f',
    box(24, 184, 702, 1094, 32, white) +
      stroke('M60 1074h630', line, 2) +
      place(mark(accent), 76, 1122, 0.9) +
      place(wordmark(ink), 176, 1152, 1.1),
  ),
  '/static/img/common/user_bg.jpg': poster(656, 1011, '#ee6f48', '#b93a1c', named(50, 66)),
  '/static/img/common/share_siteBg.jpg': poster(656, 1011, '#2f8f83', '#17564f', ''),
  '/static/img/common/talkbg.png': poster(656, 1011, '#7a5bd0', '#3f2f86', named(50, 66)),
  '/static/img/community/poster.png': poster(750, 1000, '#6460cf', '#37338a'),
  '/static/img/party/pintuan.png': poster(750, 1301, '#f07a4c', '#c23d1d'),
  '/static/img/party/ticket.png': {
    width: 662,
    height: 272,
    art:
      path(
        'M24 0h614a24 24 0 0 1 24 24v145a18 18 0 0 0 0 36v43a24 24 0 0 1-24 24H24a24 24 0 0 1-24-24v-43a18 18 0 0 0 0-36V24A24 24 0 0 1 24 0z',
        white,
      ) + stroke('M36 187h590', '#d8d8df', 2.5, 'stroke-dasharray="2 10"'),
  },
  '/static/img/party/tmbg.png': {
    width: 120,
    height: 120,
    art:
      disc(60, 60, 60, white, 'opacity=".22"') +
      `<circle cx="60" cy="60" r="57" fill="none" stroke="#fff" stroke-width="3" stroke-dasharray="8 8"/>` +
      glyph('question', white, 28, 28, 64, 2),
  },
  '/static/img/common/share_promoteBg.png': poster(
    750,
    1624,
    '#f3784e',
    '#b5361a',
    named(60, 92, 1.2) +
      text('有好局，', 60, 300, 92, white, 'font-weight="700"') +
      text('一起来。', 60, 420, 92, white, 'font-weight="700"') +
      text('边玩，边交友，边赚钱', 64, 500, 34, '#ffe1d5', '') +
      disc(375, 960, 290, '#ffc9a8', 'opacity=".55"') +
      lamps(750, 590, 70) +
      place(company, -10, 890, 1.24) +
      box(0, 1200, 750, 424, 0, '#a93016') +
      stroke('M60 1366h630', white, 1.5, 'opacity=".3"'),
  ),
  '/static/img/common/share_promote_zvk.png': poster(
    750,
    1624,
    '#3a3133',
    '#141116',
    named(60, 92, 1.2) +
      text('Zorvi 会员卡', 375, 292, 64, '#f1d29c', bold) +
      text('边玩，边赚钱', 375, 352, 32, '#c4c4c4', middle) +
      `<g transform="rotate(-5 375 580)">${place(zorviCard(560, 340).art, 95, 420)}<rect x="95" y="420" width="560" height="340" rx="24" fill="none" stroke="${gold}" stroke-opacity=".5" stroke-width="2"/></g>`,
  ),
  '/static/img/common/dynamic_forward_Bg.png': panel(671, 129, '#f5f5f8'),
  '/static/img/common/party_forward_Bg.png': panel(671, 240, '#f5f5f8'),
  '/static/img/common/talk_forward_Bg.png': {
    width: 671,
    height: 240,
    art: `<clipPath id="talk">${box(0, 0, 671, 240, 24, white)}</clipPath>
    <g clip-path="url(#talk)">${wash(671, 240, '#7a5bd0', '#4a3899')}<g opacity=".1">${place(mark(white), 400, -40, 3.4)}</g></g>`,
  },
  '/static/img/share/sharemessage.png': speech(480, 480, true),
  '/static/img/share/share.png': speech(480, 480, false),
  '/static/img/share/user1.png': speech(480, 200, true),
  '/static/img/share/user.png': speech(480, 200, false),
  '/static/img/share/wishme.png': speech(480, 240, true),
  '/static/img/share/wishyou.png': speech(480, 240, false),
}

/**
 * x is the centre of disc, glyph and words alike; the glyph of 54 starts 27 to the left and at y
 * 35, which centres it on the disc at y 62. Three steps at 115, 345 and 575 stand in the middle of
 * thirds of 690. The type of name is taken from glyph(), so it follows the names that function
 * accepts.
 */
const step = (x: number, name: Parameters<typeof glyph>[0], words: string) =>
  disc(x, 62, 50, accentSoft) + glyph(name, accent, x - 27, 35, 54) + text(words, x, 152, 24, ink)

/**
 * Where an entry reuses another picture it takes only the art, so the size comes from the scale
 * given to place(). In about.png the disc and the company reach below the height of 360, and the
 * clip cuts them along the rounded corners; the wordmark is drawn outside that group.
 */
const pictures: Record<string, Picture> = {
  '/static/login.png': welcome,
  '/static/party_list_default.png': cover('#fdeee6', '#fbd9c8'),
  '/static/img/my/cover_default.png': cover('#fdeee6', '#fbd9c8'),
  '/static/img/my/user/cover_default.png': cover('#eceaf8', '#d9d5f1'),
  '/static/img/default/avatar.jpg': face('#fbdccf', '#ee8b6b', '#fff3ed'),
  '/static/img/default/avatar.png': face('#fbdccf', '#ee8b6b', '#fff3ed'),
  '/static/img/default/avatar_grey.png': face('#e3e3e8', '#b9b9c3', '#f6f6f8'),
  '/static/img/my/user/WechatIMG136.png': {
    width: 340,
    height: 150,
    art:
      box(0, 0, 340, 150, 20, accentSoft) +
      text('好局都在这里', 28, 70, 30, ink, 'font-weight="700"') +
      text('一起玩过的，都算数', 28, 108, 21, soft, '') +
      place(mark(accent), 226, 26, 0.98),
  },
  '/static/img/share/fenxiang.png': {
    ...welcome,
    width: 500,
    height: 400,
    art: box(0, 0, 500, 400, 0, white) + place(welcome.art, 40, 30) + place(wordmark(ink), 180, 328, 1.16),
  },
  '/static/img/my/promote_m_1.png': {
    width: 690,
    height: 300,
    art:
      box(0, 0, 690, 300, 24, '#fbf2e2') +
      disc(345, 190, 150, '#f4dcae') +
      place(seats[0], 92, 130, 1.34) +
      place(seats[4], 464, 130, 1.34) +
      place(guest('#d9a055', 'long'), 254, 76, 1.82) +
      glyph('crown', '#d9a055', 311, 2, 68, 1.5, '#d9a055'),
  },
  '/static/img/my/promote_step.png': {
    width: 690,
    height: 170,
    art:
      step(115, 'forward', '分享推广码') +
      step(345, 'personPlus', '好友注册') +
      step(575, 'gift', '获得Pelbo') +
      stroke('M206 62h48M248 55l7 7-7 7M436 62h48M478 55l7 7-7 7', faint, 3),
  },
  '/static/img/my/setting/about.png': {
    width: 690,
    height: 360,
    art:
      `<clipPath id="about">${box(0, 0, 690, 360, 24, white)}</clipPath><g clip-path="url(#about)">${wash(690, 360, '#ef6a43', '#d2451f')}
      ${disc(345, 330, 190, '#ffc9a8', 'opacity=".5"')}${place(company, 64, 186, 0.9)}</g>` +
      place(wordmark(white, 3.4), 245, 50, 1.65),
  },
  '/static/img/my/setting/idFront.png': identity(
    '点击上传人像面',
    box(48, 62, 180, 16, 8, '#dfe3ee') +
      box(48, 102, 130, 16, 8, '#dfe3ee') +
      box(48, 304, 330, 16, 8, '#dfe3ee') +
      place(face('#e6eaf3', '#c9d0e0', '#f7f8fc').art, 404, 62, 0.94),
  ),
  '/static/img/my/setting/idBack.png': identity(
    '点击上传国徽面',
    disc(104, 104, 48, '#dfe3ee') +
      disc(104, 104, 34, '#f2f4f9') +
      disc(104, 104, 20, '#dfe3ee') +
      box(196, 62, 330, 16, 8, '#dfe3ee') +
      box(236, 92, 250, 16, 8, '#dfe3ee') +
      box(150, 320, 300, 14, 7, '#dfe3ee'),
  ),
  '/static/img/my/setting/idHand.png': {
    width: 330,
    height: 330,
    art:
      box(0, 0, 330, 330, 24, '#f2f4f9') +
      place(guest(accent, 'long'), 65, 40, 2) +
      box(92, 228, 146, 92, 10, white) +
      box(108, 248, 52, 8, 4, '#c9d0e0') +
      box(108, 266, 40, 8, 4, '#dfe3ee') +
      box(108, 298, 112, 8, 4, '#dfe3ee') +
      place(face('#e6eaf3', '#c9d0e0', '#f7f8fc').art, 178, 242, 0.28),
  },
  '/static/img/my/setting/idResult.png': verdict(amber, 'M160 92v32l20 14'),
  '/static/img/my/setting/idSuccess.png': verdict(good, 'M133 120l19 19 36-38'),
  '/static/img/my/setting/idFail.png': verdict(alert, 'M140 100l40 40M180 100l-40 40'),
  '/static/img/common/down1.png': {
    width: 260,
    height: 320,
    art:
      disc(130, 170, 122, accentSoft) +
      box(66, 22, 128, 262, 26, ink) +
      box(74, 30, 112, 246, 19, white) +
      place(mark(accent), 88, 66, 0.84) +
      disc(130, 212, 28, accent) +
      glyph('down', white, 112, 193, 36, 2.2) +
      box(114, 38, 32, 7, 3.5, ink),
  },
}

/**
 * Later maps win when an address occurs in two of them, and neither the compiler nor the running
 * code reports it, so keep addresses unique across the four. An address that is not here reads as
 * undefined, although the type promises a Picture.
 */
export const scenes: Record<string, Picture> = { ...states, ...pictures, ...zorviCards, ...grounds }

/** The heads of the mark hop in turn while a picture is on its way. */
export const loading = {
  address: '/static/img/loading/loading.gif',
  frames: Array.from({ length: 14 }, (_, frame): Picture => ({
    width: 345,
    height: 180,
    scale: 1,
    art:
      box(0, 0, 345, 180, 0, ground) +
      [0, 1, 2]
        .map((head) => {
          // One full turn takes 14 frames, so the frame after the last would equal the first and
          // the loop has no jump. Each head lags the one before by 0.9 radians, about two frames.
          const phase = (frame / 14) * 2 * Math.PI - head * 0.9
          // The maximum with 0 keeps a head at y 90 for the half of the turn in which the sine is
          // negative, and it is coloured only while in the air. At frame 3 the first head is at
          // about 81.2, the second at 86.1, and the third still rests in grey.
          return disc(
            148 + head * 24,
            90 - 9 * Math.max(0, Math.sin(phase)),
            6.5,
            Math.sin(phase) > 0 ? '#f2a58d' : '#d5d5dc',
          )
        })
        .join(''),
  })),
}
