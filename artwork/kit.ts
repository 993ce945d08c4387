/** What all drawings share: colours, the line icons on a 24-unit grid, and the few ways to place them. */

export const ink = '#1b1b1f'
export const soft = '#5e5e67'
export const faint = '#a9a9b0'
export const line = '#e6e6eb'
export const ground = '#f4f4f7'
export const white = '#fff'
export const accent = '#cd3a10'
export const accentSoft = '#fef2ee'
export const peach = '#f8b9a2'
export const good = '#167b53'
export const alert = '#d5282d'
export const sky = '#3b82d6'
export const rose = '#ee6a8b'
export const amber = '#f2a531'
export const gold = '#e9bf7c'
/**
 * Besides dark pills this is the default hair of a guest, so changing it also changes people.
 */
export const night = '#26222c'

/** A drawing and the size it has on the page, in 1/750 of the screen's width. */
export interface Picture {
  /**
   * Width and height become the viewBox, so the art is drawn from (0, 0) to these values and what
   * lies beyond is cut off.
   */
  width: number
  height: number
  /**
   * SVG elements without the outer svg tag, which draw() adds.
   */
  art: string
  /** Pixels per unit; 1.5 is three pixels for each of a common phone. */
  scale?: number
}

/**
 * Path data and not a rect, so that it can be joined with other lines into one glyph. It goes
 * clockwise from the end of the upper left corner. For the calendar, 17 wide with a radius of 3.2,
 * the top is 17 - 6.4 = 10.6 long and the bottom runs back by -10.6. The radius must not exceed
 * half of the shorter side, or these lengths change sign.
 */
const rounded = (x: number, y: number, width: number, height: number, radius: number) =>
  `M${x + radius} ${y}h${width - 2 * radius}a${radius} ${radius} 0 0 1 ${radius} ${radius}v${height - 2 * radius}` +
  `a${radius} ${radius} 0 0 1 ${-radius} ${radius}h${2 * radius - width}a${radius} ${radius} 0 0 1 ${-radius} ${-radius}` +
  `v${2 * radius - height}a${radius} ${radius} 0 0 1 ${radius} ${-radius}z`
/**
 * Two half circles, because SVG draws nothing for an arc that ends where it starts. ring(12, 12,
 * 8.5) goes from x = 3.5 to 20.5 and back.
 */
const ring = (x: number, y: number, radius: number) =>
  `M${x - radius} ${y}a${radius} ${radius} 0 1 0 ${2 * radius} 0a${radius} ${radius} 0 1 0 ${-2 * radius} 0z`
/**
 * A line of nearly no length: the round caps set in glyph() turn it into a dot as wide as the
 * stroke.
 */
const dot = (x: number, y: number) => `M${x} ${y}v.01`

/**
 * Ten corners, 36 degrees apart, alternate between the far and the near reach. Corner 0 points
 * straight up at 12.00 3.40, corner 1 lies at 14.65 9.06. The centre is at 12.7 and not 12 because
 * the upper point reaches farther than the two lower ones, which end near 20.2.
 */
const star = Array.from({ length: 10 }, (_, corner) => {
  const reach = corner % 2 ? 4.5 : 9.3
  const angle = (corner * Math.PI) / 5
  return `${(12 + reach * Math.sin(angle)).toFixed(2)} ${(12.7 - reach * Math.cos(angle)).toFixed(2)}`
})

/**
 * The outline is closed, so more strokes can follow it; the variants below add dots, lines or a
 * plus.
 */
const bubble =
  'M7 4.5h10a3.8 3.8 0 0 1 3.8 3.8v5.4a3.8 3.8 0 0 1-3.8 3.8h-3.9l-4 3.1a.6.6 0 0 1-1-.5v-2.6H7' +
  'a3.8 3.8 0 0 1-3.8-3.8V8.3A3.8 3.8 0 0 1 7 4.5z'
const calendar = rounded(3.5, 5, 17, 15.5, 3.2) + 'M3.5 10.2h17M8 3v3.8M16 3v3.8'
/**
 * The shoulders are an open half ellipse from 4.5 to 19.5. A fill would close them with a straight
 * edge that has no line, which is why the chosen tab draws its own closed shoulders.
 */
const person = ring(12, 8, 4) + 'M4.5 20.2a7.5 6.4 0 0 1 15 0'
const sheet =
  'M7.3 3.2h6.2l5.2 5.2v9.6a2.8 2.8 0 0 1-2.8 2.8H7.3a2.8 2.8 0 0 1-2.8-2.8V6a2.8 2.8 0 0 1 2.8-2.8z'

/**
 * Each entry is the data of one single path, so one colour, weight and fill hold for the whole
 * glyph. Parts joined with + have to begin with a capital M: a small m would count from the end of
 * the part before it. A new shape should leave room at the border of the 24 units for half the
 * line's width.
 */
export const glyphs = {
  arrowUp: 'M12 19.5v-15M5.8 10.7 12 4.5l6.2 6.2',
  back: 'M15 4.8 7.8 12l7.2 7.2',
  ban: ring(12, 12, 8.5) + 'M6 6l12 12',
  bell: 'M12 3.6a6 6 0 0 1 6 6c0 4.2 1.2 5.6 2 6.7H4c.8-1.1 2-2.5 2-6.7a6 6 0 0 1 6-6zM9.8 19.4a2.4 2.4 0 0 0 4.4 0',
  bubble,
  bubbleDots: bubble + dot(8.4, 11) + dot(12, 11) + dot(15.6, 11),
  bubbleLines: bubble + 'M8 9.2h8M8 12.8h4.8',
  bubblePlus: bubble + 'M12 8.1v5.8M9.1 11h5.8',
  calendar,
  calendarCheck: calendar + 'M8.6 15.2l2.4 2.3 4.4-4.4',
  calendarToday: calendar + ring(12, 15.2, 1.7),
  camera:
    'M6 7.2h1.5l1.2-1.9a1.7 1.7 0 0 1 1.4-.8h3.8a1.7 1.7 0 0 1 1.4.8l1.2 1.9H18a2.8 2.8 0 0 1 2.8 2.8v6.7' +
    'a2.8 2.8 0 0 1-2.8 2.8H6a2.8 2.8 0 0 1-2.8-2.8V10A2.8 2.8 0 0 1 6 7.2z' +
    ring(12, 13, 3.4),
  card: rounded(3, 5.2, 18, 13.6, 3) + 'M3 10h18M6.8 15h3.6',
  check: 'M5 12.6l4.7 4.6L19.2 7.4',
  clock: ring(12, 12, 8.5) + 'M12 7.3V12l3.1 2',
  close: 'M6 6l12 12M18 6 6 18',
  copy:
    rounded(8.6, 8.6, 12, 12, 2.8) +
    'M5.6 15.4a2.2 2.2 0 0 1-2.2-2.2V6.2a2.8 2.8 0 0 1 2.8-2.8h7a2.2 2.2 0 0 1 2.2 2.2',
  crown: 'M4.2 8.2l4 3.4L12 5.4l3.8 6.2 4-3.4-1.5 9.6H5.7z',
  compass: ring(12, 12, 8.6) + 'M15.7 8.3l-2 5.4-5.4 2 2-5.4z',
  dots: dot(5.4, 12) + dot(12, 12) + dot(18.6, 12),
  down: 'M12 4v11.4M6.9 10.6l5.1 5 5.1-5M4.5 20h15',
  eye:
    'M2.6 12C4.5 8 7.8 5.7 12 5.7S19.5 8 21.4 12c-1.9 4-5.2 6.3-9.4 6.3S4.5 16 2.6 12z' + ring(12, 12, 2.9),
  eyeClosed:
    'M2.9 9.4c2.2 3.2 5.2 4.9 9.1 4.9s6.9-1.7 9.1-4.9M12 14.5v3.3M6.7 13.1l-1.8 2.8M17.3 13.1l1.8 2.8',
  flag: 'M5.5 21V4.2M5.5 5c4.4-2.6 7.4 2.4 13 .2v8.6c-5.6 2.2-8.6-2.8-13-.2',
  forward: 'M13.4 5.2l7.2 6.3-7.2 6.3v-3.9c-4.7 0-7.7 1.5-10 4.7.6-5.8 4.1-9.3 10-9.5z',
  gear:
    'M10.5 3.2h3l.6 2.5 1.7 1 2.5-.8 1.5 2.6-1.9 1.7v2l1.9 1.7-1.5 2.6-2.5-.8-1.7 1-.6 2.5h-3l-.6-2.5-1.7-1' +
    '-2.5.8-1.5-2.6 1.9-1.7v-2L4.2 8.5l1.5-2.6 2.5.8 1.7-1z' +
    ring(12, 11.2, 2.7),
  gift:
    rounded(3.6, 8, 16.8, 4.2, 1.2) +
    'M5.2 12.2v6a2.3 2.3 0 0 0 2.3 2.3h9a2.3 2.3 0 0 0 2.3-2.3v-6M12 8v12.5M12 8C8 8 6.9 3.4 9.5 3.4S12 8 12 8s0-4.6 2.5-4.6S16 8 12 8z',
  globe: ring(12, 12, 8.6) + 'M3.4 12h17.2M12 3.4c5 4.8 5 12.4 0 17.2M12 3.4c-5 4.8-5 12.4 0 17.2',
  graduate: 'M2.8 9.6 12 5.2l9.2 4.4L12 14zM6.6 11.8v4.6c3 2.4 7.8 2.4 10.8 0v-4.6M21.2 9.8v5',
  heart:
    'M12 20.2C6.8 16.6 3.2 13 3.2 8.9a4.7 4.7 0 0 1 4.7-4.7c1.7 0 3.2.9 4.1 2.4.9-1.5 2.4-2.4 4.1-2.4' +
    'a4.7 4.7 0 0 1 4.7 4.7c0 4.1-3.6 7.7-8.8 11.3z',
  home: 'M4 10.6 12 4l8 6.6v7.2a2.6 2.6 0 0 1-2.6 2.6H6.6A2.6 2.6 0 0 1 4 17.8zM9.6 20.2v-5.4h4.8v5.4',
  idCard:
    rounded(2.8, 5, 18.4, 14, 3) +
    ring(8.3, 10.6, 1.9) +
    'M5.3 15.6a3.2 2.6 0 0 1 6 0M14.6 10h3.4M14.6 13.8h3.4',
  image:
    rounded(3.4, 4.4, 17.2, 15.2, 3.2) +
    ring(8.5, 9.2, 1.5) +
    'M3.8 17l4.2-3.7a1.8 1.8 0 0 1 2.4 0l1.7 1.5 2.9-2.8a1.8 1.8 0 0 1 2.5 0l3 2.9',
  link: 'M10 13.9a4 4 0 0 0 5.7.3l3-3a4 4 0 0 0-5.7-5.7l-1.4 1.4M14 10.1a4 4 0 0 0-5.7-.3l-3 3a4 4 0 0 0 5.7 5.7l1.4-1.4',
  lock: rounded(4.8, 10.4, 14.4, 10, 2.8) + 'M8 10.2V7.5a4 4 0 0 1 8 0v2.7M12 14.4v2',
  mail: rounded(3.2, 5.2, 17.6, 13.6, 3) + 'M4 7.2l6.5 4.9a2.5 2.5 0 0 0 3 0L20 7.2',
  megaphone: 'M4.2 9.6h3.4L17 4.8v14.4l-9.4-4.8H4.2zM7.8 14.6l1.3 5h2.3l-.9-3.8M20 10v4',
  mic: rounded(9, 3, 6, 11.2, 3) + 'M5.4 11.2a6.6 6.6 0 0 0 13.2 0M12 17.8V21',
  minus: 'M5 12h14',
  mobile: rounded(6.4, 2.8, 11.2, 18.4, 2.8) + 'M10.6 18h2.8',
  more: ring(12, 12, 8.8) + dot(8.2, 12) + dot(12, 12) + dot(15.8, 12),
  mutual: 'M16.6 4.4 20 7.8l-3.4 3.4M20 7.8H4.8M7.4 12.8 4 16.2l3.4 3.4M4 16.2h15.2',
  people:
    ring(9, 8.2, 3.6) +
    'M2.7 19.6a6.3 5.9 0 0 1 12.6 0M15.7 4.9a3.6 3.6 0 0 1 0 6.6M17.8 14.3a6.3 5.9 0 0 1 3.5 5.3',
  person,
  personCheck: ring(10, 8, 3.9) + 'M3 20a7 6.2 0 0 1 10-5.4M14.6 17.6l2.3 2.2 4.3-4.4',
  personHeart:
    ring(10, 8, 3.9) +
    'M3 20a7 6.2 0 0 1 9.2-5.7M17.3 20.4c-2-1.3-3.4-2.5-3.4-4.1a1.8 1.8 0 0 1 3.4-.9 1.8 1.8 0 0 1 3.4.9c0 1.6-1.4 2.8-3.4 4.1z',
  personPlus: ring(10, 8, 3.9) + 'M3 20a7 6.2 0 0 1 10-5.4M17.4 14.6v6M14.4 17.6h6',
  phone:
    'M7.2 3.6h1.6a1.5 1.5 0 0 1 1.4 1l.9 2.8a1.5 1.5 0 0 1-.4 1.5L9.2 10.3a11.8 11.8 0 0 0 4.5 4.5l1.4-1.5' +
    'a1.5 1.5 0 0 1 1.5-.4l2.8.9a1.5 1.5 0 0 1 1 1.4v1.6a3.2 3.2 0 0 1-3.4 3.2A16.6 16.6 0 0 1 4 7a3.2 3.2 0 0 1 3.2-3.4z',
  pin: 'M12 21.2c-3.9-3.3-7-6.8-7-10.8a7 7 0 0 1 14 0c0 4-3.1 7.5-7 10.8z' + ring(12, 10.2, 2.5),
  plus: 'M12 4.8v14.4M4.8 12h14.4',
  question: 'M8.2 8.6a3.9 3.9 0 1 1 5.7 3.5c-1.3.7-1.9 1.4-1.9 2.7' + dot(12, 18.6),
  receipt: sheet + 'M8.4 12.4h6.4M8.4 16h4M13.2 3.6v5h5',
  scissors: ring(6.6, 6.8, 2.7) + ring(6.6, 17.2, 2.7) + 'M8.9 8.3 20 16.2M8.9 15.7 20 7.8',
  shield: 'M12 3.2l7.4 2.6v5.4c0 4.6-3 7.7-7.4 9.6-4.4-1.9-7.4-5-7.4-9.6V5.8z',
  shieldCheck: 'M12 3.2l7.4 2.6v5.4c0 4.6-3 7.7-7.4 9.6-4.4-1.9-7.4-5-7.4-9.6V5.8zM8.5 11.8l2.5 2.4 4.5-4.6',
  shop: 'M4.6 4.4h14.8L21 9.2a3 3 0 0 1-6 .4 3 3 0 0 1-6 0 3 3 0 0 1-6-.4zM4.8 12.4v5.4a2.4 2.4 0 0 0 2.4 2.4h9.6a2.4 2.4 0 0 0 2.4-2.4v-5.4M9.8 20v-4h4.4v4',
  sliders: 'M3.6 7.6h8.8M18 7.6h2.4M3.6 16.4H6M11.6 16.4h8.8' + ring(15.2, 7.6, 2.7) + ring(8.8, 16.4, 2.7),
  sort: 'M7.8 4.6v14.8M4 15.6l3.8 3.8 3.8-3.8M16.2 19.4V4.6M12.4 8.4l3.8-3.8L20 8.4',
  star: `M${star.join('L')}z`,
  tag:
    'M11.8 3.6h6.4a2.2 2.2 0 0 1 2.2 2.2v6.4l-7.9 7.9a2.2 2.2 0 0 1-3.1 0l-5.5-5.5a2.2 2.2 0 0 1 0-3.1z' +
    dot(16.2, 7.8),
  thumb:
    'M3.8 10.4h3.6v9.2H3.8zM7.4 11l3.7-7.2a2.3 2.3 0 0 1 2.5 2.6l-.5 3h4.9a2.2 2.2 0 0 1 2.2 2.6l-1 5.7a2.3 2.3 0 0 1-2.3 1.9H7.4',
  ticket:
    'M5.4 5.6h13.2A2.4 2.4 0 0 1 21 8v1.8a2.2 2.2 0 0 0 0 4.4V16a2.4 2.4 0 0 1-2.4 2.4H5.4A2.4 2.4 0 0 1 3 16v-1.8' +
    'a2.2 2.2 0 0 0 0-4.4V8a2.4 2.4 0 0 1 2.4-2.4zM14.2 9v1.4M14.2 13.6V15',
  trash:
    'M4 6.6h16M9 6.4V5a1.5 1.5 0 0 1 1.5-1.5h3A1.5 1.5 0 0 1 15 5v1.4M6 6.6l.8 11.5a2.6 2.6 0 0 0 2.6 2.4h5.2a2.6 2.6 0 0 0 2.6-2.4L18 6.6M10 10.8v5.4M14 10.8v5.4',
  wallet:
    'M17.6 7.6V6.2a2 2 0 0 0-2.5-1.9L5.3 6.7a2.2 2.2 0 0 0-1.7 2.1v8.6A2.8 2.8 0 0 0 6.4 20.2h11.4a2.8 2.8 0 0 0 2.8-2.8v-7a2.8 2.8 0 0 0-2.8-2.8H4.6' +
    dot(16.4, 13.9),
  warn:
    'M10.2 4.5 3.3 16.7a2.1 2.1 0 0 0 1.8 3.1h13.8a2.1 2.1 0 0 0 1.8-3.1L13.8 4.5a2.1 2.1 0 0 0-3.6 0zM12 9.4v4.2' +
    dot(12, 16.6),
  yuan: 'M6.8 4.6 12 11.4l5.2-6.8M12 11.4v8M7.6 12.4h8.8M7.6 16h8.8',
}
/**
 * Taken from the keys, so adding an entry above is enough to make its name usable, and a misspelt
 * name fails the type check.
 */
export type Glyph = keyof typeof glyphs

/** One icon, `size` wide, its top left corner at (x, y). */
export const glyph = (
  name: Glyph,
  color: string,
  x: number,
  y: number,
  size: number,
  weight = 1.7,
  fill = 'none',
) =>
  `<g transform="translate(${x} ${y}) scale(${size / 24})"><path d="${glyphs[name]}" fill="${fill}" stroke="${color}"
    stroke-width="${weight}" stroke-linecap="round" stroke-linejoin="round"/></g>`

/**
 * With rx alone given, SVG uses it for both directions, and it caps the radius at half the side.
 * The fill may also point to a gradient, as the logo's does.
 */
export const box = (
  x: number,
  y: number,
  width: number,
  height: number,
  radius: number,
  fill: string,
  more = '',
) => `<rect x="${x}" y="${y}" width="${width}" height="${height}" rx="${radius}" fill="${fill}" ${more}/>`

export const disc = (x: number, y: number, radius: number, fill: string, more = '') =>
  `<circle cx="${x}" cy="${y}" r="${radius}" fill="${fill}" ${more}/>`

export const path = (d: string, fill: string, more = '') => `<path d="${d}" fill="${fill}" ${more}/>`

/**
 * Since fill="none" is already written, a second fill attribute in `more` would be ignored; a
 * filled shape passes a style instead.
 */
export const stroke = (d: string, color: string, width: number, more = '') =>
  `<path d="${d}" fill="none" stroke="${color}" stroke-width="${width}" stroke-linecap="round" stroke-linejoin="round" ${more}/>`

/**
 * y is the baseline and not the middle: on a pill 35 high, words of size 21 stand at 25, about 7.5
 * below its centre. Giving `more` replaces the centring, so a caller who still wants it has to
 * repeat it. The browser falls back to another font, with other widths, if this one isn't
 * installed.
 */
export const text = (
  words: string,
  x: number,
  y: number,
  size: number,
  color: string,
  more = 'text-anchor="middle"',
) =>
  `<text x="${x}" y="${y}" font-size="${size}" fill="${color}" font-family="Noto Sans CJK SC" ${more}>${words}</text>`

/**
 * The art is scaled first and then moved, so x and y count in the units outside. With 8 and 0.84,
 * a point at 50 lands on 8 + 42 = 50. Line widths are scaled too, and calls can be nested.
 */
export const place = (art: string, x: number, y: number, scale = 1) =>
  `<g transform="translate(${x} ${y}) scale(${scale})">${art}</g>`

/** Three people at one table, which is a smile too: the app's mark, on a square of 100. */
export const mark = (color: string, heads = color) =>
  disc(24.5, 39, 8.5, heads) +
  disc(50, 29, 10, heads) +
  disc(75.5, 39, 8.5, heads) +
  path('M21 56.5q29 9 58 0c3-.9 5 1 4.5 4C81 74.5 68 84 50 84S19 74.5 16.5 60.5c-.5-3 1.5-4.9 4.5-4z', color)

/** The name in strokes of one width; 121 wide, 30 high. */
export const wordmark = (color: string, weight = 3.3) =>
  stroke(
    'M3 12l6 14 6-14M20 19h13a6.6 7.2 0 1 0-1.9 5M39.5 4v22M46.5 26V12M46.5 17.5a5 5.3 0 0 1 10 0V26' +
      'M56.5 17.5a5 5.3 0 0 1 10 0V26M72.8 19a6.9 7.2 0 1 0 13.8 0a6.9 7.2 0 1 0-13.8 0M93.5 26V12M93.5 18.5a6 6.2 0 0 1 6.6-6.3' +
      'M103.5 19a6.9 7.2 0 1 0 13.8 0a6.9 7.2 0 1 0-13.8 0M117.3 12v14',
    color,
    weight,
  )

/** "zorvi" in the same hand; 72 wide, 30 high. */
export const zorvi = (color: string, weight = 3) =>
  stroke(
    'M3 12h11L3 26h11.5M19.3 19a6.9 7.2 0 1 0 13.8 0a6.9 7.2 0 1 0-13.8 0M40 26V12M40 18.5a6 6.2 0 0 1 6.6-6.3' +
      'M50 12l6 14 6-14M68 12v14M68 5.5v.01',
    color,
    weight,
  )

/** A guest from the chest up, 100 wide and 130 high; the body ends straight, behind a table or an edge. */
export const guest = (
  body: string,
  cut: 'short' | 'long' | 'bun' = 'short',
  skin = '#f6cdb4',
  hair = night,
) => {
  // Long hair has to lie behind the shoulders, so it is kept apart from the fringe. Long hair and
  // the bun rise above y = 0, the bun up to -9, so whoever places a guest needs some room above
  // it.
  const behind = {
    short: '',
    long: path(
      'M17 32C12 0 32-8 50-8s38 10 33 40c-2 18 2 28 8 36-14 8-24 4-28-2H37c-5 6-15 9-28 2 6-8 10-18 8-36z',
      hair,
    ),
    bun: disc(50, 3, 12, hair),
  }
  // The bun shares the parted fringe with long hair; only the short cut has its own.
  const fringe =
    cut === 'short'
      ? 'M27 38C22 10 38 6 51 7c17 0 27 12 22 31-4-3-6-8-7-13-10 5-24 5-32 2-2 4-3 8-7 11z'
      : 'M26 34c-1-19 12-26 24-26s25 7 24 26c-12-1-22-7-28-15-4 7-11 13-20 15z'
  // Later parts cover earlier ones: hair behind, body, neck, head, fringe. The neck runs from 52
  // to 82, under the head that ends at 59 and over the body that starts at 68, so no gap shows at
  // either end.
  return (
    behind[cut] +
    path('M6 130v-28a34 34 0 0 1 34-34h20a34 34 0 0 1 34 34v28z', body) +
    box(41, 52, 18, 30, 9, skin) +
    disc(50, 36, 23, skin) +
    path(fringe, hair)
  )
}
