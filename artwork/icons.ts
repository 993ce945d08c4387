/** The small pictures: interface icons, badges, tags and round buttons. */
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
  place,
  rose,
  sky,
  soft,
  stroke,
  text,
  white,
  wordmark,
  type Glyph,
  type Picture,
} from './kit'

/**
 * Handing this to text() replaces its default attributes, the centring included, so the anchor has
 * to be named again here.
 */
const bold = 'text-anchor="middle" font-weight="700"'
/**
 * With no anchor named, SVG starts the words at x, which suits a word that follows a sign.
 */
const left = 'font-weight="700"'

/**
 * No scale is set, so draw() falls back to 1.5 and the usual 48 units become a picture 72 pixels
 * wide.
 */
const square = (art: string, size = 48): Picture => ({ width: size, height: size, art })
/**
 * The 24-unit grid is doubled to fill the 48 units, and the line grows with it: 1.7 becomes 3.4
 * units. Passing the same colour twice, as for the liked heart, gives a solid sign.
 */
const icon = (name: Glyph, color = ink, fill = 'none') => square(glyph(name, color, 0, 0, 48, 1.7, fill))

/** A white sign on a filled circle; `reach` is how much of the circle the sign takes. */
const badge = (name: Glyph, fill: string, color = white, reach = 0.62, weight = 2.6, size = 48) =>
  square(
    disc(size / 2, size / 2, size / 2, fill) +
      glyph(name, color, (size * (1 - reach)) / 2, (size * (1 - reach)) / 2, size * reach, weight),
    size,
  )

/** An icon that lies on photographs. */
const veiled = (name: Glyph, size = 64, weight = 1.9) =>
  square(
    disc(size / 2, size / 2, size / 2, ink, 'opacity=".42"') +
      glyph(name, white, size * 0.22, size * 0.22, size * 0.56, weight),
    size,
  )

/** A soft tile with a strong sign, for entries of a menu. */
const tile = (name: Glyph, color: string, fill: string, size = 96) =>
  square(
    disc(size / 2, size / 2, size / 2, fill) + glyph(name, color, size * 0.25, size * 0.25, size * 0.5, 1.8),
    size,
  )

/** What kind of thing a card shows: two characters on a pill. */
const kind = (words: string, color: string, fill: string): Picture => ({
  width: 100,
  height: 35,
  scale: 2,
  art: box(0, 0, 100, 35, 17.5, fill) + text(words, 50, 25, 21, color, bold),
})

/** A state or a role: a sign and a word on a pill. */
const label = (name: Glyph, words: string, width: number, color: string, fill: string): Picture => ({
  width,
  height: 40,
  scale: 2,
  art:
    box(0, 0, width, 40, 20, fill) +
    glyph(name, color, 11, 8, 24, 2.1) +
    text(words, 40, 28, 21, color, left),
})

/**
 * These are functions of the size because the signs are placed as shares of the circle; a larger
 * circle keeps the same proportions.
 */
const sexes = {
  // The sign is drawn on the 24-unit grid but scaled by size / 40, so the grid takes 60% of the
  // circle. The two shares bring the sign's own middle to the centre: it spans 5 to 20 across,
  // middle 12.5, and 12.5 / 40 + 0.19 is about 0.5; down it spans 4 to 19, and 11.5 / 40 + 0.21 is
  // again about 0.5. Changing the path means working these out anew.
  male: (size: number) =>
    square(
      disc(size / 2, size / 2, size / 2, '#4a8fe7') +
        place(
          stroke(
            'M15.8 8.2 20 4M15.6 4H20v4.4M16.4 13.3a5.7 5.7 0 1 1-11.4 0a5.7 5.7 0 1 1 11.4 0',
            white,
            2.5,
          ),
          size * 0.19,
          size * 0.21,
          size / 40,
        ),
      size,
    ),
  // Centred the same way: the middle across is 12, and 12 / 40 + 0.2 = 0.5. Down, the sign spans
  // 3.5 to 21.5, so 12.5 / 40 + 0.185 comes to about 0.5.
  female: (size: number) =>
    square(
      disc(size / 2, size / 2, size / 2, rose) +
        place(
          stroke('M17.5 9a5.5 5.5 0 1 1-11 0a5.5 5.5 0 1 1 11 0M12 14.5V21.5M8.7 18h6.6', white, 2.5),
          size * 0.2,
          size * 0.185,
          size / 40,
        ),
      size,
    ),
  // A glyph fits here, so badge() does the centring; the size comes last because the arguments
  // before it have to be filled in to reach it.
  unknown: (size: number) => badge('minus', '#b4b4bd', white, 0.62, 2.8, size),
}

/** Head and shoulders in a circle of 160. */
const portrait = (sex: 'boy' | 'girl', chosen: boolean) => {
  // Until it is chosen, a portrait is grey for both, and just the hair tells them apart.
  const fill = chosen ? (sex === 'boy' ? '#dcebfc' : '#fde2e8') : '#f0f0f3'
  // This colour serves twice, for the clothes and for the ring around a chosen portrait.
  const body = chosen ? (sex === 'boy' ? '#4a8fe7' : rose) : '#c9c9d1'
  const skin = chosen ? '#f6cdb4' : '#e6e6eb'
  const hair = chosen ? night : '#b4b4bd'
  // The guest is 100 by 130, so at 1.18 it is 118 wide and stands from 21 to 139, centred on 80.
  // Its straight lower edge falls at 27 + 153.4 = 180.4, well below the circle, where the clip
  // cuts it away.
  const figure = place(guest(body, sex === 'boy' ? 'short' : 'long', skin, hair), 21, 27, 1.18)
  // The ring is drawn outside the clipped group, or the clip at 76 would take most of its width.
  // At radius 77 and width 4 it covers 75 to 79, which hides the edge of the clip and still stays
  // inside the 160 square. The fixed id causes no clash because draw() gives each picture a page
  // content of its own.
  return square(
    `<clipPath id="round"><circle cx="80" cy="80" r="76"/></clipPath><g clip-path="url(#round)">
    ${disc(80, 80, 76, fill)}${figure}</g>` +
      (chosen ? `<circle cx="80" cy="80" r="77" fill="none" stroke="${body}" stroke-width="4"/>` : ''),
    160,
  )
}

/**
 * The two ribbons come first so that the discs cover their lower ends. The face, 14.5 in radius,
 * lies on the edge disc of 19 and leaves a rim 4.5 wide. The disc ends at 32 + 19 = 51, just
 * within the height of 52.
 */
const medal = (rank: string, face: string, edge: string): Picture => ({
  width: 60,
  height: 52,
  scale: 2,
  art:
    path('M14 0h13l7 15-10 6zM46 0H33l-7 15 10 6z', accent) +
    disc(30, 32, 19, edge) +
    disc(30, 32, 14.5, face) +
    text(rank, 30, 40, 22, white, bold),
})

/**
 * The triangle's corners average to (50, 50), since (42 + 66 + 42) / 3 = 50, so it is balanced on
 * the circle although its box lies to the right. A wide line with round joins softens the corners.
 * The fill goes through a style because stroke() has already written fill="none", and a style
 * outranks that attribute.
 */
const play = (): Picture => ({
  ...square(
    disc(50, 50, 46, '#000', 'opacity=".38"') +
      `<circle cx="50" cy="50" r="45" fill="none" stroke="#fff" stroke-width="4"/>` +
      stroke('M42 34.5 66 50 42 65.5z', white, 6, `style="fill:${white}"`),
    100,
  ),
  scale: 2,
})

/**
 * Drawn once on a square of 100 and then scaled as a whole, so the rim and the line of the sign
 * shrink with it: at 56 the line of 9 is about 5 wide.
 */
const coin = (size: number) =>
  square(
    place(
      disc(50, 50, 48, '#e39a2b') +
        disc(50, 50, 41, '#f8c45c') +
        stroke('M40 74V30h13a13.5 13.5 0 0 1 0 27H41', white, 9),
      0,
      0,
      size / 100,
    ),
    size,
  )

/** The five tabs: an outline at rest, filled when chosen. */
const tab = (rest: string, chosen: string) => [square(rest, 56), square(chosen, 56)]
/**
 * The scale of 56 / 24 is the one glyph() reaches at size 56, so these shapes lie exactly over a
 * glyph on the same tab. Here too the fill is a style, to win over the fill="none" from stroke().
 * A path given a fill should be closed, or the fill gets a straight edge without a line.
 */
const onTab = (d: string, fill = 'none', color = soft) =>
  place(stroke(d, color, 1.7, `style="fill:${fill}"`), 0, 0, 56 / 24)
/**
 * The circles mirror around x = 12, the middle of the grid: 5.6 and 18.4 are both 6.4 away. They
 * are still in grid units, so a caller has to wrap them in place() with 56 / 24 to match onTab().
 */
const heads = (color: string, fill: string) =>
  [
    [5.6, 8.8, 1.9],
    [12, 6.2, 2.3],
    [18.4, 8.8, 1.9],
  ]
    .map(
      ([x, y, r]) =>
        `<circle cx="${x}" cy="${y}" r="${r}" fill="${fill}" stroke="${color}" stroke-width="1.7"/>`,
    )
    .join('')
/**
 * A closed shape, so it works as an outline and filled. It runs from (4.2, 13.4) across to 19.8,
 * rounds the corner at 20.9, sinks to 20.4 at the middle and comes back up through 3.1.
 */
const table =
  'M4.2 13.4c5 1.5 10.6 1.5 15.6 0 .7-.2 1.2.3 1.1 1-.6 3.6-4.2 6-8.9 6s-8.3-2.4-8.9-6c-.1-.7.4-1.2 1.1-1z'
/**
 * Each pair holds the resting picture first and the chosen one second, and the list below picks
 * them by index. In a chosen picture the order of the layers counts: the dark filled shape comes
 * first, the accent or white detail after it, or the fill would hide it. The compass needle is
 * redrawn slightly larger than the one in the glyph so that it covers the dark one. The plain
 * bubble is used for the chosen message because its lines are added in white.
 */
const tabs = {
  velmora: tab(
    onTab(table) + place(heads(soft, 'none'), 0, 0, 56 / 24),
    onTab(table, ink, ink) + place(heads(accent, accent), 0, 0, 56 / 24),
  ),
  tavro: tab(
    glyph('compass', soft, 0, 0, 56),
    glyph('compass', ink, 0, 0, 56, 1.7, ink) +
      place(
        path(
          'M15.9 8.1l-2.2 5.6-5.6 2.2 2.2-5.6z',
          accent,
          `stroke="${accent}" stroke-width="1.4" stroke-linejoin="round"`,
        ),
        0,
        0,
        56 / 24,
      ),
  ),
  message: tab(
    glyph('bubbleLines', soft, 0, 0, 56),
    glyph('bubble', ink, 0, 0, 56, 1.7, ink) +
      place(stroke('M8 9.2h8M8 12.8h4.8', white, 1.7), 0, 0, 56 / 24),
  ),
  my: tab(
    glyph('person', soft, 0, 0, 56),
    onTab('M16 8a4 4 0 1 1-8 0a4 4 0 1 1 8 0z', accent, accent) +
      onTab('M4.5 20.2a7.5 6.4 0 0 1 15 0z', ink, ink),
  ),
}

/**
 * The numbers go straight into the file names, so they aren't free to be renumbered or closed up;
 * 9 and 10 have no picture. The type lets through just names that exist in the kit.
 */
const benefits: Record<number, Glyph> = {
  1: 'gear',
  2: 'yuan',
  3: 'people',
  4: 'tag',
  5: 'crown',
  6: 'gift',
  7: 'graduate',
  8: 'shop',
  11: 'calendar',
  12: 'bubblePlus',
  13: 'personPlus',
}
/**
 * Each number yields two entries, so eleven numbers make 22 pictures: 1 gives zvk_icon_1_0.png and
 * zvk_icon_1_1.png. The last digit picks the colours: 0 counts as false and gives grey on dark, 1
 * gives gold on brown.
 */
const benefit = Object.fromEntries(
  Object.entries(benefits).flatMap(([number, name]) =>
    [0, 1].map((member) => [
      `/static/img/my/zvk_icon_${number}_${member}.png`,
      tile(name, member ? gold : '#a5a1ad', member ? '#3a3029' : '#34303b'),
    ]),
  ),
)

/**
 * Both states are 40 units square, so nothing moves when one replaces the other. The empty ring
 * reaches 18.5 + 1.25 = 19.75 and so isn't cut at the edge.
 */
const choice = (on: boolean) =>
  on
    ? badge('check', accent, white, 0.62, 2.8, 40)
    : square(`<circle cx="20" cy="20" r="18.5" fill="#fff" stroke="#c9c9d1" stroke-width="2.5"/>`, 40)

/**
 * Setting x2 to 0 and y2 to 1 turns the gradient from its usual left-to-right into top-to-bottom.
 * The mark is 84 wide at this scale, with 8 left on either side. The gradient travels inside the
 * art, so the art can be placed in a larger picture, as the one with the name below does. The list
 * sets its own scales: 5.12 gives 512 pixels, 1.92 gives 192.
 */
const logo = square(
  `<defs><linearGradient id="warm" x2="0" y2="1"><stop stop-color="#ef6a43"/><stop offset="1" stop-color="${accent}"/>
  </linearGradient></defs>${box(0, 0, 100, 100, 24, 'url(#warm)')}${place(mark(white), 8, 7, 0.84)}`,
  100,
)

/**
 * A radius of half the height makes the ends full half circles. The sign stands from 40 to 80
 * across and 22 to 62 down, so it is centred on the height of 84, and the words begin 12 units
 * after it.
 */
const store = (name: Glyph, system: string): Picture => ({
  width: 260,
  height: 84,
  art: box(0, 0, 260, 84, 42, ink) + glyph(name, white, 40, 22, 40) + text(system, 92, 53, 29, white, left),
})

/**
 * Everything turns as one group around the centre at 120, so the parts are laid out level. The
 * outer ring ends at 101 + 3 = 104, exactly the edge of the white disc. The bars lie 44 above and
 * below the centre and reach 58 to either side; the inner ring leaves about 76 at that height, so
 * they don't touch it.
 */
const stamp = (words: string, color: string): Picture => ({
  width: 240,
  height: 240,
  art: `<g transform="rotate(-16 120 120)">${disc(120, 120, 104, white, 'opacity=".94"')}
    <circle cx="120" cy="120" r="101" fill="none" stroke="${color}" stroke-width="6"/>
    <circle cx="120" cy="120" r="88" fill="none" stroke="${color}" stroke-width="2.5"/>
    ${text(words, 120, 138, 50, color, `${bold} letter-spacing="3"`)}
    ${['M62 76h116', 'M62 164h116'].map((d) => stroke(d, color, 2.5)).join('')}</g>`,
})

/**
 * The key is the address as the app writes it, and below public it is also the path of the file;
 * its ending decides how draw() saves the picture. So renaming a key leaves the old address
 * without a new drawing. The same art may stand under several addresses, and each gets its own
 * file. Pictures in white are meant for dark or coloured ground and are nearly invisible on a
 * white page. A picture with no scale of its own is drawn at 1.5, so a tab of 56 units comes out
 * 84 pixels wide.
 */
export const icons: Record<string, Picture> = {
  '/static/logo.png': { ...logo, scale: 5.12 },
  '/static/favicon.png': { ...logo, scale: 1.92 },

  '/static/img/tabbar/tabbar1.png': tabs.velmora[0],
  '/static/img/tabbar/tabbar1-1.png': tabs.velmora[1],
  '/static/img/tabbar/tabbar2.png': tabs.tavro[0],
  '/static/img/tabbar/tabbar2-1.png': tabs.tavro[1],
  '/static/img/tabbar/tabbar3.png': square(
    disc(40, 40, 40, accent) + glyph('plus', white, 18, 18, 44, 2.3),
    80,
  ),
  '/static/img/tabbar/tabbar4.png': tabs.message[0],
  '/static/img/tabbar/tabbar4-1.png': tabs.message[1],
  '/static/img/tabbar/tabbar5.png': tabs.my[0],
  '/static/img/tabbar/tabbar5-1.png': tabs.my[1],

  // Lines of facts
  '/static/address.png': icon('pin', soft),
  '/static/time.png': icon('clock', soft),
  '/static/int.png': icon('globe', soft),
  '/static/img/common/offline.png': icon('globe', soft),
  '/static/phone.png': icon('mobile', soft),
  '/static/img/my/setting/icon_xingming.png': icon('person', soft),
  '/static/img/my/setting/icon_zjh.png': icon('idCard', soft),
  '/static/head_icon_1.png': icon('flag', soft),
  '/static/head_icon_2.png': icon('ticket', soft),
  '/static/head_icon_3.png': icon('thumb', soft),
  '/static/img/community/icon1.png': icon('people', accent),
  '/static/img/publish/select1.png': icon('globe', soft),
  '/static/img/publish/select2.png': icon('people', soft),
  '/static/img/publish/select3.png': icon('personHeart', soft),
  '/static/img/publish/select4.png': icon('mutual', soft),
  '/static/img/publish/select5.png': icon('lock', soft),
  '/static/img/my/icon_eye1.png': icon('eye', soft),
  '/static/img/my/icon_eye2.png': icon('eyeClosed', soft),
  '/static/img/my/icon_share.png': icon('forward', soft),
  '/static/img/my/icon_member.png': icon('people', soft),

  // Actions
  '/static/like.png': icon('heart'),
  '/static/liked.png': icon('heart', accent, accent),
  '/static/collection.png': icon('star'),
  '/static/collection_bc.png': icon('star', amber, amber),
  '/static/img/common/icon-fav.png': icon('star'),
  '/static/img/common/start.png': icon('star', '#dcdce2', '#dcdce2'),
  '/static/img/common/start_full.png': icon('star', amber, amber),
  '/static/share.png': icon('forward'),
  '/static/comment.png': icon('bubble'),
  '/static/img/common/icon-share.png': icon('forward'),
  '/static/letter.png': icon('mail'),
  '/static/audio.png': icon('mic', soft),
  '/static/close_btn.png': icon('close'),
  '/static/img/common/close1.png': icon('close'),
  '/static/navbar_btn.png': icon('sliders'),
  '/static/navbar_btn_active.png': icon('sliders', accent),
  '/static/time_nav_icon.png': icon('calendarCheck'),
  '/static/img/common/date2.png': icon('calendar'),
  '/static/img/common/date2_white.png': icon('calendar', white),
  '/static/img/common/right1_1.png': icon('calendarToday'),
  '/static/img/common/icon_right1.png': icon('more'),
  '/static/img/common/telephone.png': icon('personPlus'),
  '/static/img/common/back.png': icon('back'),
  '/static/img/message/back.png': icon('back'),
  '/static/img/common/copy1.png': icon('copy', soft),
  '/static/img/common/del.png': icon('trash', soft),
  '/static/img/common/call.png': icon('phone', accent),
  '/static/img/common/email1.png': icon('bubbleDots', accent),
  '/static/img/community/icon_sort.png': icon('sort', soft),
  '/static/img/common/add1.png': tile('plus', accent, accentSoft, 80),
  '/static/img/party/photo.png': icon('camera', white),
  '/static/img/my/zvk_cf.png': icon('scissors'),
  '/static/img/my/zvk_jh.png': icon('personPlus'),
  '/static/report.png': square(disc(32, 32, 32, white, 'opacity=".9"') + glyph('warn', ink, 12, 11, 40), 64),

  // On photographs
  '/static/img/my/user/back.png': veiled('back'),
  '/static/img/my/user/setting.png': veiled('dots', 64, 3),
  '/static/img/common/topRight.png': veiled('dots', 40, 3.2),
  '/static/img/common/to_top.png': square(
    disc(36, 37, 34, '#000', 'opacity=".09"') + disc(36, 35, 33, white) + glyph('arrowUp', ink, 18, 17, 36),
    72,
  ),
  '/static/img/publish/del.png': veiled('close', 40, 2.4),
  '/static/img/common/close2.png': badge('close', '#b4b4bd', white, 0.56, 3, 32),
  '/static/video.png': play(),
  '/static/img/common/icon_51.png': play(),

  // Choices
  '/static/selected.png': choice(true),
  '/static/img/my/selected.png': choice(true),
  '/static/img/party/checked.png': choice(true),
  '/static/img/publish/select.png': choice(true),
  '/static/img/common/select.png': choice(false),

  // People's badges
  '/static/sex_1.png': sexes.unknown(36),
  '/static/sex_2.png': sexes.female(36),
  '/static/sex_3.png': sexes.male(36),
  '/static/img/common/sex_secrecy.png': sexes.unknown(36),
  '/static/img/common/sex_female.png': sexes.female(36),
  '/static/img/common/sex_male.png': sexes.male(36),
  '/static/img/common/girl.png': sexes.female(36),
  '/static/img/common/boy.png': sexes.male(36),
  '/static/img/common/sex_boy.png': portrait('boy', false),
  '/static/img/common/sex_boy1.png': portrait('boy', true),
  '/static/img/common/sex_girl.png': portrait('girl', false),
  '/static/img/common/sex_girl1.png': portrait('girl', true),
  '/static/img/common/auth_icon.png': badge('crown', night, gold, 0.62, 2.4, 36),
  '/static/img/common/auth_master_icon.png': badge('check', good, white, 0.6, 3.2, 36),
  '/static/img/my/member.png': badge('crown', '#e0a349', white, 0.62, 2.4, 36),
  '/static/img/community/1.png': label('shieldCheck', '已实名', 118, good, '#e3f4ed'),
  '/static/img/community/4.png': label('shield', '未实名', 118, soft, '#f0f0f3'),
  '/static/img/community/2.png': label('crown', 'Zorvi会员', 152, gold, night),
  '/static/img/community/3.png': label('crown', 'Zorvi会员', 152, soft, '#f0f0f3'),
  '/static/img/my/party-master.png': kind('局主', white, accent),
  '/static/img/my/party-member.png': kind('成员', accent, accentSoft),

  // Kinds of cards
  '/static/img/common/share_icon1.png': kind('主页', rose, '#fdeaef'),
  '/static/img/common/share_icon2.png': kind('动态', '#2d72c4', '#e6f0fb'),
  '/static/img/common/share_icon3.png': kind('文章', good, '#e3f4ed'),
  '/static/img/common/share_icon4.png': kind('活动', accent, accentSoft),
  '/static/img/common/share_icon5.png': kind('社群', accent, accentSoft),
  '/static/shequn.png': kind('社群', accent, accentSoft),
  '/static/article.png': {
    width: 84,
    height: 40,
    art: box(0, 0, 84, 40, 20, '#000', 'opacity=".46"') + text('文章', 42, 28, 22, white),
  },
  '/static/article1.png': {
    width: 84,
    height: 40,
    art: box(0, 0, 84, 40, 20, '#000', 'opacity=".46"') + text('文章', 42, 28, 22, white),
  },
  '/static/img/common/topRight1.png': {
    width: 135,
    height: 40,
    art:
      box(1, 1, 133, 38, 19, white, `stroke="${line}" stroke-width="2"`) +
      text('管理', 55, 28, 22, ink) +
      stroke('M89 17l7 7 7-7', ink, 2.6),
  },

  // Entries
  '/static/img/message/fensi.png': tile('personHeart', rose, '#fdeaef'),
  '/static/img/message/pingjia.png': tile('star', '#d98a14', '#fdf2df'),
  '/static/img/message/notice.png': tile('megaphone', sky, '#e6f0fb'),
  '/static/img/message/ding.png': tile('bell', accent, accentSoft),
  '/static/img/message/examine.png': badge('receipt', sky, white, 0.5, 1.9, 96),
  '/static/img/message/myCreate.png': tile('flag', accent, accentSoft),
  '/static/img/message/myJoin.png': tile('people', accent, accentSoft),
  '/static/img/community/creat1.png': tile('plus', accent, accentSoft),
  '/static/img/community/add3.png': square(
    disc(56, 60, 50, '#000', 'opacity=".07"') +
      disc(56, 56, 50, accent) +
      glyph('plus', white, 30, 30, 52, 2.2),
    112,
  ),
  ...benefit,

  // Sharing; outside services get signs of our own
  '/static/img/share/share1.png': tile('bubbleDots', ink, ground, 100),
  '/static/img/share/share2.png': tile('forward', ink, ground, 100),
  '/static/img/share/share3.png': tile('image', ink, ground, 100),
  '/static/img/share/share4.png': tile('link', ink, ground, 100),
  '/static/img/share/report.png': tile('warn', ink, ground, 100),
  '/static/img/share/blacklist.png': tile('ban', ink, ground, 100),
  '/static/img/share/wx.png': badge('bubbleLines', '#2fae60', white, 0.5, 1.9, 100),
  '/static/img/share/wx_moments.png': badge('image', '#2fae60', white, 0.5, 1.9, 100),
  '/static/img/share/qq.png': badge('bubbleDots', sky, white, 0.5, 1.9, 100),
  '/static/img/share/qzone.png': badge('home', amber, white, 0.5, 1.9, 100),
  '/static/img/common/login_wx.png': icon('bubbleLines', white),
  '/static/img/common/login_icon_2.png': tile('bubbleDots', sky, '#e6f0fb'),
  '/static/img/common/login_icon_3.png': tile('mobile', ink, ground),

  // Money
  '/static/img/my/pelbo.png': coin(56),
  '/static/img/common/icon_velmora.png': square(disc(28, 28, 28, accent) + place(mark(white), 8, 8, 0.4), 56),
  '/static/img/common/icon_zfb.png': badge('card', sky, white, 0.58, 2, 56),
  '/static/img/common/icon_weixin.png': badge('wallet', '#2fae60', white, 0.58, 2, 56),
  '/static/img/common/gold.png': medal('1', '#f4b73f', '#fbdc93'),
  '/static/img/common/silver.png': medal('2', '#a9b0bd', '#dde1e8'),
  '/static/img/common/copper.png': medal('3', '#c98a5e', '#edc9ae'),

  // Adding pictures
  '/static/img/common/camera.png': icon('camera', faint),
  '/static/img/common/camera1.png': square(
    disc(44.5, 44.5, 44.5, ground) + glyph('camera', faint, 24, 23, 41),
    89,
  ),
  '/static/img/common/addImage.png': square(
    glyph('image', faint, 8, 8, 80, 1.3) +
      disc(78, 74, 17, white) +
      disc(78, 74, 14, accent) +
      glyph('plus', white, 68, 64, 20, 2.6),
    96,
  ),

  // Getting the app
  '/static/img/common/down_ios.png': store('mobile', 'iOS 下载'),
  '/static/img/common/down_android.png': store('mobile', '安卓下载'),
  '/static/img/common/share_logo.png': {
    width: 161,
    height: 69,
    scale: 2,
    art: place(mark(white), -6, 5, 0.6) + place(wordmark(white, 3.2), 53, 23, 0.88),
  },
  '/static/img/common/logo2.png': {
    width: 204,
    height: 360,
    art:
      place(logo.art, 22, 40, 1.6) +
      place(wordmark(ink), 11, 242, 1.5) +
      text('有 好 局', 102, 330, 26, soft, 'text-anchor="middle" letter-spacing="4"'),
  },

  '/static/img/party/check.png': stamp('已验票', good),
  '/static/img/party/over.png': stamp('已结束', soft),
  '/static/img/party/refund.png': stamp('已退票', alert),
}
