/*
 * Paints the themed pictures on a canvas 1200 wide and 900 high, one function per theme. A scene
 * gets a sketch, adds shapes to it and returns nothing; the caller then turns the sketch into SVG.
 * Later shapes cover earlier ones, so the order of the calls is the depth of the picture. Chance
 * comes from the sketch's own pick, between and random, and the sketch is built from the picture's
 * number, so one draw more or less early in a scene can change what follows it. The helpers and
 * palettes at the top are shared, and several scenes read the palettes by position.
 */
import { person, type Pose, type Sketch } from './draw'

type Scene = (sketch: Sketch) => void

/**
 * Colours must be written as six hex digits, because sky() and film append two more for the
 * opacity: '#fff6e6' becomes '#fff6e699' for the halo. The sky runs from top to bottom in the
 * order given.
 */
interface Light {
  sky: string[]
  sun: string
  /** From the far ridge to the near one. */
  land: string[]
}

/**
 * Positions matter here: running leaves out index 2, and frisbee picks only 1 or 3, so a light put
 * in the middle changes both. Each entry needs three sky colours and four land colours, since
 * landscape and hiking use all four lands and film reads sky[1].
 */
const lights: Light[] = [
  { sky: ['#f7b89c', '#fbd9b5', '#fff1dc'], sun: '#fff6e6', land: ['#d9a6a0', '#a9808f', '#6d5f7e', '#3c4059'] },
  { sky: ['#8fc7e8', '#c5e4f0', '#f2f7ee'], sun: '#fffbe8', land: ['#a9cfd2', '#78b0a8', '#4b8a7d', '#2b5f58'] },
  { sky: ['#3e4a7d', '#9b6b98', '#f2a58c'], sun: '#ffe2bd', land: ['#7d5f8c', '#584b78', '#3a3860', '#232644'] },
  { sky: ['#a7d6c9', '#dcefdc', '#fbf6dd'], sun: '#ffffff', land: ['#b4d5ac', '#86b786', '#5a9470', '#33695a'] },
  { sky: ['#f4c66a', '#f9dfa1', '#fdf3d8'], sun: '#fffaf0', land: ['#e0ac6b', '#b8814f', '#7f5a44', '#4a3a36'] },
]

/**
 * The sixth colour is nearly white. Scenes that need a strong colour avoid it by taking an index
 * modulo 5 or slice(0, 5), so a new strong colour belongs before it, and those fives must then
 * grow too. Several scenes also name a colour by its number, such as bright[3] for the sleeves in
 * pottery.
 */
const bright = ['#ef6f5e', '#f5b83d', '#3f9f8f', '#4a78c2', '#e58fa8', '#f2f0ea']

/**
 * Fills the whole canvas, so it has to come before everything else in a scene. The sun's place
 * from side to side is drawn here, while its height comes from the caller. The halo of radius 210
 * fades from 60% opacity (hex 99) to none and lies under the solid disc of radius 62.
 */
const sky = (sketch: Sketch, light: Light, sunY = 300) => {
  const x = sketch.between(300, 900)
  sketch
    .box(0, 0, 1200, 900, sketch.gradient(light.sky))
    .circle(x, sunY, 210, sketch.gradient([`${light.sun}99`, `${light.sun}00`], 'radial'))
    .circle(x, sunY, 62, light.sun)
}

/**
 * The point x, y is the left end of the flat base, and three arcs lead back to it. With size 50
 * the base runs 150 to the right, then the arcs go back 20, 85 and 45, which is 150 again, and up
 * 45 and 15, then down 60. The minus signs are written into the path, so the size must be
 * positive.
 */
const cloud = (sketch: Sketch, x: number, y: number, size: number) =>
  sketch.shape(
    `M${x} ${y}h${size * 3}a${size * 0.5} ${size * 0.5} 0 0 0 -${size * 0.4} -${size * 0.9}` +
    `a${size} ${size} 0 0 0 -${size * 1.7} -${size * 0.3}a${size * 0.7} ${size * 0.7} 0 0 0 -${size * 0.9} ${size * 1.2}Z`,
    '#ffffff', 'opacity=".65"')

/**
 * The point x, y is the foot of the trunk, and the outline goes clockwise from the tip in relative
 * steps. At height 100 the upper tier ends 42 below the tip, the lower one 40 further down at a
 * width of 56, and a trunk 10 wide fills the last 18. The height must be positive, as minus signs
 * stand before the numbers.
 */
const pine = (sketch: Sketch, x: number, y: number, height: number, fill: string) =>
  sketch.shape(
    `M${x} ${y - height}l${height * 0.2} ${height * 0.42}h-${height * 0.08}l${height * 0.16} ${height * 0.4}` +
    `h-${height * 0.23}v${height * 0.18}h-${height * 0.1}v-${height * 0.18}h-${height * 0.23}` +
    `l${height * 0.16} -${height * 0.4}h-${height * 0.08}Z`, fill)

/**
 * The ground is at y and the crown reaches 1.3 times the size above it: at size 200 the trunk is
 * 24 wide and 120 tall, and the top is 260 up. The three circles overlap the trunk's upper end and
 * are drawn after it, so no gap shows.
 */
const tree = (sketch: Sketch, x: number, y: number, size: number, fill: string) =>
  sketch
    .box(x - size * 0.06, y - size * 0.6, size * 0.12, size * 0.6, '#6b4f3f')
    .circle(x, y - size * 0.9, size * 0.4, fill)
    .circle(x - size * 0.26, y - size * 0.68, size * 0.28, fill)
    .circle(x + size * 0.27, y - size * 0.7, size * 0.3, fill)

/**
 * The foot of the pot is at y. Leaves are drawn in units of the size and fan out from one point
 * half a size above the foot. The rim lies at 0.55, slightly higher, and the pot comes last, so it
 * hides the place where the leaves meet.
 */
const plant = (sketch: Sketch, x: number, y: number, size: number, pot = '#d98b6a') => {
  // Only the leaf turned by 20 gets the darker green, because 20 % 20 is 0, while the other four
  // leave a remainder, such as -18 for -58. Changing a turn can therefore change a leaf's colour
  // as well.
  for (const [turn, length] of [[-58, 0.8], [-30, 1.05], [-6, 1.25], [20, 1.1], [48, 0.85]]) {
    sketch.group(x, y - size * 0.5, size, () =>
      sketch.shape(`M0 0C-.2 -.4 -.14 -.8 0 -${length}C.14 -.8 .2 -.4 0 0Z`, turn % 20 ? '#4f8f6c' : '#3d7758'), turn)
  }
  sketch.shape(`M${x - size * 0.34} ${y - size * 0.55}h${size * 0.68}l-${size * 0.1} ${size * 0.55}h-${size * 0.48}Z`, pot)
}

/**
 * Each star takes four values in a fixed order: x, y, radius and opacity. A different count
 * therefore moves whatever the scene draws by chance afterwards, not just the sky.
 */
const stars = (sketch: Sketch, count: number, lowest: number) => {
  for (let star = 0; star < count; star++) {
    sketch.circle(sketch.between(0, 1200), sketch.between(0, lowest), sketch.between(1, 3.4), '#ffffff',
      `opacity="${sketch.between(0.4, 1)}"`)
  }
}

/**
 * The default colour is picked only when the caller passes none, so naming the clothes also
 * removes one pick and can change the rest of the scene. The point x, y lies above the feet: the
 * shadows in exhibition and running sit about 62 units times the scale lower, which at 1.7 is
 * roughly 106.
 */
const someone = (sketch: Sketch, x: number, y: number, scale: number, pose: Pose, clothes = sketch.pick(bright)) =>
  sketch.group(x, y, scale, () => person(sketch, pose, clothes))

const landscape: Scene = (sketch) => {
  const light = sketch.pick(lights)
  sky(sketch, light, sketch.between(220, 330))
  cloud(sketch, sketch.between(40, 300), 190, 46)
  cloud(sketch, sketch.between(700, 950), 130, 34)
  // Goes from the far range to the near one, with the baseline moving down from 560 to 790 and the
  // land colours used in their order. Another order would let a distant ridge cover a near one.
  sketch.peaks(560, 260, light.land[0]).ridge(590, 70, light.land[1]).ridge(680, 60, light.land[2]).ridge(790, 50, light.land[3])
}

const hiking: Scene = (sketch) => {
  const light = sketch.pick(lights)
  const [far, middle, near, front] = light.land
  sky(sketch, light, sketch.between(200, 300))
  cloud(sketch, sketch.between(20, 200), 210, 44)
  cloud(sketch, sketch.between(760, 960), 150, 36)
  sketch.peaks(560, 330, far, 3).peaks(640, 230, middle, 4).ridge(690, 50, near)
  // The step is drawn anew for each tree, so the gaps vary between 34 and 90. The pines have the
  // colour of the ridge behind them and merge with it into one wooded edge, and the front hill is
  // painted over them next.
  for (let x = 20; x < 1200; x += sketch.between(34, 90)) pine(sketch, x, 715 + sketch.between(0, 30), sketch.between(60, 130), near)
  sketch.shape('M0 790Q300 700 620 745T1200 700V900H0Z', front)
  sketch.shape('M560 900C640 850 500 810 610 775C680 752 640 748 655 742L675 743C690 752 730 770 680 800C640 830 800 850 770 900Z',
    '#f5e3c4', 'opacity=".8"')
  const x = sketch.between(380, 480)
  // Three walkers follow each other along the path, each 4 lower than the one before. Clothes take
  // colours 0, 1 and 2 and packs take 2, 3 and 4, so nobody's pack matches their own clothes. The
  // pack and stick come after the person in order to lie over the body.
  for (const [index, offset] of [0, 74, 142].entries()) {
    const y = 668 + index * 4
    sketch.group(x + offset, y, 0.95, () => {
      person(sketch, 'walk', bright[index], '#2b3145')
      sketch.box(-30, -62, 20, 40, bright[(index + 2) % 5], 8).line('M26 -22L34 62', '#f3e9d8', 3)
    })
  }
  // These three are the nearest trees and stand lowest, so they are painted last, over the hill
  // and the path. Their colours are fixed and darker than the light's land, which frames the view
  // in the same way for each light.
  pine(sketch, 90, 850, 260, '#22333a')
  pine(sketch, 200, 880, 190, '#2a3f45')
  pine(sketch, 1110, 850, 290, '#22333a')
}

const camping: Scene = (sketch) => {
  const [top, bottom] = sketch.pick([['#1c2450', '#5d5a94'], ['#142c46', '#3f7a86'], ['#2a2147', '#a0607f']])
  sketch.box(0, 0, 1200, 900, sketch.gradient([top, bottom, '#f0b28a']))
  stars(sketch, 110, 480)
  sketch.circle(sketch.between(800, 1000), 170, 54, '#fdf1d0').peaks(640, 260, '#3d4470', 4).peaks(700, 150, '#2c3358', 5)
  for (let x = 10; x < 1200; x += sketch.between(40, 80)) pine(sketch, x, 740, sketch.between(90, 190), '#1d2743')
  sketch.ridge(745, 16, '#182036')
  // The tent, its glow, the ropes, the fire and both sitters are placed from this one number. The
  // right rope ends at x + 250 and the fire stands at x + 370, so they stay clear of each other.
  // At the largest x, 480, the fire is at 850 and the second sitter at 962, still well inside the
  // canvas.
  const x = sketch.between(330, 480)
  sketch
    .circle(x, 740, 330, sketch.gradient(['#ffcf7a66', '#ffcf7a00'], 'radial'))
    .shape(`M${x - 190} 800L${x} 560L${x + 190} 800Z`, '#f0a04e')
    .shape(`M${x} 560L${x + 190} 800H${x + 40}Z`, '#d9803a')
    .shape(`M${x - 46} 800L${x} 620L${x + 40} 800Z`, '#fff0c2')
    .line(`M${x} 560L${x - 250} 810M${x} 560L${x + 250} 810`, '#f3e6cf', 3)
  const fire = x + 370
  sketch
    .circle(fire, 770, 210, sketch.gradient(['#ff9d4d77', '#ff9d4d00'], 'radial'))
    .line(`M${fire - 40} 815L${fire + 40} 795M${fire - 40} 795L${fire + 40} 815`, '#6b4632', 14)
    .shape(`M${fire - 30} 800C${fire - 50} 750 ${fire - 8} 745 ${fire - 4} 700C${fire + 30} 730 ${fire + 48} 770 ${fire + 28} 800Z`, '#ff9a3c')
    .shape(`M${fire - 14} 800C${fire - 20} 775 ${fire + 2} 765 ${fire + 2} 740C${fire + 20} 765 ${fire + 22} 785 ${fire + 14} 800Z`, '#ffe08a')
  someone(sketch, fire - 112, 764, 1.05, 'sit')
  // The negative horizontal scale mirrors the second person, so that the two sit as mirror images
  // 112 to either side of the fire. The group is opened by hand here and must be closed by the
  // matching add below, or the rest of the picture would be mirrored too.
  sketch.add(`<g transform="translate(${fire + 112} 764) scale(-1.05 1.05)">`)
  person(sketch, 'sit', sketch.pick(bright))
  sketch.add('</g>')
}

const music: Scene = (sketch) => {
  const [dark, middle, glow] = sketch.pick([
    ['#1b1436', '#5b2a72', '#ff7d8c'], ['#0f1f3d', '#22588a', '#63d2d6'], ['#2c1320', '#8c2f3f', '#ffb35c'],
  ])
  sketch.box(0, 0, 1200, 900, sketch.gradient([dark, middle, glow]))
  // Six lamps hang 196 apart, from 110 to 1090. A beam widens from 20 to 220 and its foot swings
  // up to 260 to either side. The lamp's box covers the beam's narrow start, and the stage, drawn
  // after the loop, covers the beam ends within its width, since it spans 640 to 710.
  for (let lamp = 0; lamp < 6; lamp++) {
    const x = 110 + lamp * 196
    const to = x + sketch.between(-260, 260)
    sketch
      .shape(`M${x - 10} 60L${to - 110} 700H${to + 110}L${x + 10} 60Z`, sketch.gradient(['#ffffff66', '#ffffff00']))
      .box(x - 22, 26, 44, 44, '#120d22', 10)
  }
  sketch.box(0, 16, 1200, 16, '#120d22').box(150, 640, 900, 70, '#1a1230', 8).box(150, 640, 900, 10, glow, 4)
  // The figure's feet meet the stage: 516 plus 62 at scale 2 gives 640, the stage's upper edge.
  // The instrument sits in a group of its own so that it can tilt by -24 while the player and the
  // stand remain upright.
  sketch.group(600, 516, 2, () => {
    person(sketch, 'stand', '#f5efe4', '#241b3b')
    sketch
      .group(-4, -16, 1, () => sketch.oval(0, 4, 19, 16, '#c9743e').oval(18, 0, 14, 12, '#c9743e').circle(6, 2, 6, '#4b2817')
        .box(26, -4, 52, 7, '#6b3b22', 2), -24)
      .line('M34 62V-74L22 -80', '#cfc7df', 3).circle(19, -81, 5, '#cfc7df')
  })
  sketch.group(330, 570, 1.15, () => {
    sketch.oval(0, 20, 56, 44, bright[sketch.pick([0, 1, 2])]).oval(0, 20, 44, 34, '#f4ead8')
      .oval(-70, -30, 36, 7, '#f5ce6a').oval(72, -44, 38, 7, '#f5ce6a').line('M-70 -30V62M72 -44V62', '#cfc7df', 4)
  })
  sketch.group(870, 565, 1.1, () => sketch.box(-70, -30, 140, 96, '#0f0a1f', 10).circle(-32, 18, 26, '#3a2f57').circle(32, 18, 26, '#3a2f57'))
  // Two rows of heads seen from behind, drawn last because they are nearest. The second row is
  // shifted by 34, lies 62 lower and is darker, so its heads fall between those of the first.
  // About one head in three, by the 0.35, also gets a raised arm.
  for (let row = 0; row < 2; row++) {
    for (let x = -20 + row * 34; x < 1230; x += 74) {
      const y = 800 + row * 62 + sketch.between(-16, 16)
      const fill = row ? '#0c0818' : '#1b1430'
      sketch.circle(x, y, 27, fill).shape(`M${x - 46} 900Q${x - 42} ${y + 26} ${x} ${y + 24}T${x + 46} 900Z`, fill)
      if (sketch.random() < 0.35) sketch.line(`M${x + 26} ${y + 44}L${x + 40} ${y - 54}`, fill, 15)
    }
  }
}

const coffee: Scene = (sketch) => {
  const [wall, deep, table] = sketch.pick([
    ['#f3e3cf', '#e4c8a6', '#8f5d3f'], ['#dfe9e1', '#bfd3c6', '#7a543e'], ['#f6dcd2', '#eabfae', '#84513c'],
  ])
  sketch
    .box(0, 0, 1200, 900, wall)
    .box(110, 70, 470, 470, deep, 16).box(134, 94, 422, 422, sketch.gradient(['#bfe0ec', '#f5f3e0']), 6)
    .circle(430, 220, 46, '#fffdf0').ridge(0, 0, 'none')
    .shape('M134 430Q240 350 350 420T556 390V516H134Z', '#8fbf9c')
    .box(338, 94, 14, 422, deep).box(134, 298, 422, 14, deep)
    .shape('M134 600L620 600L820 900H260Z', '#ffffff', 'opacity=".22"')
  // Each lamp hangs 34 lower than the one to its left. The curve of the shade peaks halfway
  // between 172 and its control point at 70, which is 121, so it meets the cord that ends at 120.
  // The glow is painted before the shade and stays behind it.
  for (const [index, x] of [760, 900, 1040].entries()) {
    sketch.line(`M${x} 0V${120 + index * 34}`, '#5a4638', 5)
      .circle(x, 170 + index * 34, 110, sketch.gradient(['#ffe9b088', '#ffe9b000'], 'radial'))
      .shape(`M${x - 46} ${172 + index * 34}Q${x} ${70 + index * 34} ${x + 46} ${172 + index * 34}Z`, bright[(index + 1) % 5])
  }
  sketch.box(0, 640, 1200, 260, table).box(0, 640, 1200, 14, '#ffffff', 0, 'opacity=".18"')
  plant(sketch, 190, 668, 170)
  // Built from the table up: shadow, saucer, handle, cup, then the drink and the pattern on it.
  // The handle comes before the cup so that the cup's side covers its two ends, and the steam
  // follows last.
  sketch.group(600, 700, 1.25, () => {
    sketch
      .oval(0, 74, 190, 34, '#000000', 'opacity=".14"').oval(0, 62, 176, 32, '#fbf6ec').oval(0, 58, 120, 18, '#e5dac6')
      .line('M104 -34Q176 -40 160 10Q146 46 88 34', '#fbf6ec', 20)
      .shape('M-116 -62H116Q112 62 40 66H-40Q-112 62 -116 -62Z', '#fffaf1')
      .oval(0, -62, 116, 30, '#f1e6d2').oval(0, -60, 102, 24, '#a8693f')
      .shape('M0 -42C-60 -58 -38 -80 0 -68C38 -80 60 -58 0 -42Z', '#f6e3c5')
    for (const x of [-40, 0, 40]) {
      sketch.line(`M${x} -106C${x - 26} -140 ${x + 26} -160 ${x} -200`, '#ffffff', 9, 'opacity=".6"')
    }
  })
  // The lower book picks among colours 0, 2 and 3 and leaves out 1, which belongs to the upper
  // book, so the two never match.
  sketch.group(960, 735, 1, () => {
    sketch.box(-120, 26, 250, 34, bright[sketch.pick([0, 2, 3])], 6).box(-108, 32, 238, 20, '#fbf4e4', 3)
      .box(-96, -10, 220, 36, bright[1], 6).box(-84, -4, 208, 22, '#fbf4e4', 3)
  })
}

const boardgame: Scene = (sketch) => {
  const [wood, dark] = sketch.pick([['#c98f5e', '#b57c4c'], ['#a9714b', '#96613e'], ['#587a78', '#4b6b6a']])
  sketch.box(0, 0, 1200, 900, wood)
  for (let y = 90; y < 900; y += 150) sketch.box(0, y, 1200, 5, dark)
  const terrain = ['#e9c766', '#7fb069', '#4f8f6c', '#c97b5a', '#9fb3c1', '#f0dfb8']
  // The turn of the board is written last but is drawn first, because arguments are evaluated
  // before group can run the callback. Moving that call into the callback would change which
  // values the tiles get.
  sketch.group(600, 440, 1, () => {
    sketch.circle(0, 14, 372, '#000000', 'opacity=".15"').circle(0, 0, 366, '#5aa9c4').circle(0, 0, 350, '#7cc0d6')
    // The rows hold 3, 4, 5, 4 and 3 tiles, 19 in all, and each is centred on the board. The
    // middle row runs from -244 to 244 in steps of 122, and its neighbours from -183 to 183, which
    // shifts them by half a tile so that the hexagons interlock.
    for (let row = -2; row <= 2; row++) {
      for (let column = 0; column < 5 - Math.abs(row); column++) {
        const x = (column - (4 - Math.abs(row)) / 2) * 122
        const y = row * 106
        // Corners lie 60 degrees apart, starting at -90, so a tile stands on a point. For the tile
        // in the middle the first two are "0.0 -66.0" and "57.2 -33.0". A tile is about 114 wide,
        // so the step of 122 leaves a narrow gap for the light outline.
        const corners = [0, 1, 2, 3, 4, 5].map((corner) => {
          const angle = ((corner * 60 - 90) * Math.PI) / 180
          return `${(x + 66 * Math.cos(angle)).toFixed(1)} ${(y + 66 * Math.sin(angle)).toFixed(1)}`
        })
        sketch.shape(`M${corners.join('L')}Z`, sketch.pick(terrain), 'stroke="#f7ecd2" stroke-width="6" stroke-linejoin="round"')
        if (sketch.random() < 0.6) sketch.circle(x, y, 20, '#fbf3df').circle(x, y, 6, sketch.pick(['#c2483c', '#4a4038']))
      }
    }
  }, sketch.between(-16, 16))
  const meeple = 'M0 -44A15 15 0 0 1 13 -20L44 -6V10L20 8L34 44H8L0 26L-8 44H-34L-20 8L-44 10V-6L-13 -20A15 15 0 0 1 0 -44Z'
  // The last number of each entry is a position in bright, not a colour. The same outline is drawn
  // twice, first in black and moved by 5 and 8, which makes the shadow turn together with the
  // piece.
  for (const [x, y, turn, fill] of [[430, 300, -10, 0], [740, 360, 14, 3], [560, 610, 4, 1], [800, 590, -14, 2], [1080, 170, 30, 4]]) {
    sketch.group(x, y, 1, () => sketch.shape(meeple, '#000000', 'opacity=".2" transform="translate(5 8)"').shape(meeple, bright[fill]), turn)
  }
  for (const [x, y, turn, spots] of [[120, 690, 18, 5], [230, 760, -24, 3]]) {
    sketch.group(x, y, 1, () => {
      sketch.box(-34, -28, 76, 76, '#000000', 16, 'opacity=".2"').box(-38, -38, 76, 76, '#fffaf0', 16)
      // The order of this list decides which spots a count gets: 3 takes two opposite corners and
      // the centre, and 5 takes them all.
      for (const [dx, dy] of [[-18, -18], [18, 18], [0, 0], [18, -18], [-18, 18]].slice(0, spots)) sketch.circle(dx, dy, 7, '#c2483c')
    }, turn)
  }
  // A fan of five cards, turned by -26, -13, 0, 13 and 26, each 26 further right and lying over
  // the one before. The card number also chooses the colour, so the five differ.
  for (let card = 0; card < 5; card++) {
    sketch.group(1010 + card * 26, 800, 1, () => {
      sketch.box(-54, -150, 108, 156, '#fffaf0', 12, 'stroke="#00000022" stroke-width="2"')
        .box(-42, -138, 84, 84, bright[card], 8).box(-42, -40, 84, 8, '#d9cfbd', 4).box(-42, -22, 56, 8, '#d9cfbd', 4)
    }, -26 + card * 13)
  }
  sketch.group(150, 170, 1, () => sketch.circle(6, 10, 84, '#000000', 'opacity=".15"').circle(0, 0, 82, '#fbf6ec')
    .circle(0, 0, 66, '#8a5335').circle(0, 0, 52, '#9d6441'))
}

const film: Scene = (sketch) => {
  const light = sketch.pick(lights)
  sketch
    .box(0, 0, 1200, 900, sketch.gradient(['#17131f', '#2a2135', '#15111c']))
    .shape('M0 0H130Q90 300 120 640H0Z', '#8c2f3b').shape('M1200 0H1070Q1110 300 1080 640H1200Z', '#8c2f3b')
    .line('M40 0Q26 300 44 640M86 0Q66 300 84 640M1160 0Q1174 300 1156 640M1114 0Q1134 300 1116 640', '#6d212d', 8)
  sketch.add('<clipPath id="screen"><rect x="180" y="90" width="840" height="440" rx="8"/></clipPath>')
  sketch.oval(600, 320, 620, 400, sketch.gradient([`${light.sky[1]}55`, `${light.sky[1]}00`], 'radial'))
  // Shows a small landscape on the screen. The outer group cuts to the screen in canvas units, and
  // the inner one shrinks the 1200 by 900 scene to 840 by 630. With the clip on the inner group,
  // its rectangle would shrink as well. Until both groups are closed below, coordinates are those
  // of the small scene, of which roughly y 43 to 671 is visible.
  sketch.add('<g clip-path="url(#screen)"><g transform="translate(180 60) scale(.7)">')
  sky(sketch, light, 300)
  sketch.peaks(520, 220, light.land[0]).ridge(560, 50, light.land[2])
  someone(sketch, 560, 500, 1.5, 'stand', bright[0])
  someone(sketch, 650, 500, 1.5, 'stand', bright[1])
  sketch.add('</g></g>')
  for (let row = 0; row < 3; row++) {
    const y = 640 + row * 96
    const size = 1 + row * 0.24
    const seat = ['#5d2330', '#7a2c3a', '#96394a'][row]
    // Starting five seats left of 600 puts one seat of each row in the exact middle, whatever its
    // size: the first row begins at -60, the second at about -218. Rows grow by 0.24 as they come
    // nearer, and their spacing grows with them.
    for (let x = 600 - 132 * size * 5; x < 1300; x += 132 * size) {
      // About six seats in ten are taken. The viewer is painted before the seat, so that the back
      // of the seat hides the lower part of the body.
      if (sketch.random() < 0.62) {
        sketch.circle(x, y - 18 * size, 30 * size, '#120e18')
          .shape(`M${x - 50 * size} ${y + 70}Q${x - 44 * size} ${y + 10} ${x} ${y + 8}T${x + 50 * size} ${y + 70}Z`, '#120e18')
      }
      sketch.box(x - 56 * size, y + 14, 112 * size, 150, seat, 24).box(x - 44 * size, y + 26, 88 * size, 20, '#ffffff', 10, 'opacity=".08"')
    }
  }
}

/**
 * Puts houses side by side until the right edge is passed; the last may run over it and is cut off
 * by the picture. Heights lie between 35% and 100% of tallest. Both loops without a step depend on
 * numbers drawn here, so the count of later draws varies with the houses.
 */
const skyline = (sketch: Sketch, ground: number, fill: string, tallest: number, windows = '#ffffff') => {
  for (let x = -10; x < 1200;) {
    const width = sketch.between(60, 120)
    const height = sketch.between(tallest * 0.35, tallest)
    sketch.box(x, ground - height, width, height, fill, 4)
    if (sketch.random() < 0.25) sketch.box(x + width / 2 - 3, ground - height - 50, 6, 52, fill)
    for (let y = ground - height + 20; y < ground - 30; y += 34) {
      // Windows keep a margin inside the wall: in a house 80 wide they start at 14 and 40, and the
      // next, at 66, is past the limit of 62. About half of them are drawn, which looks like lit
      // and dark rooms.
      for (let window = x + 14; window < x + width - 18; window += 26) {
        if (sketch.random() < 0.5) sketch.box(window, y, 11, 16, windows, 2, 'opacity=".35"')
      }
    }
    x += width + sketch.between(2, 18)
  }
}

const running: Scene = (sketch) => {
  const light = sketch.pick(lights.filter((_, index) => index !== 2))
  sky(sketch, light, 240)
  skyline(sketch, 560, light.land[0], 330)
  skyline(sketch, 570, light.land[1], 190)
  sketch
    .box(0, 560, 1200, 100, sketch.gradient(['#9ccbd8', '#c9e4e6']))
    .line('M80 600H260M420 625H640M800 595H960M980 635H1120', '#ffffff', 5, 'opacity=".6"')
    .box(0, 650, 1200, 250, light.land[2])
    .shape('M0 720L1200 690V900H0Z', '#d8735c').line('M0 780L1200 762M0 850L1200 842', '#ffffff', 5, 'opacity=".7"')
  for (const x of [60, 330, 920, 1150]) tree(sketch, x + sketch.between(-20, 20), 716, sketch.between(170, 230), light.land[3])
  // The runners take colours 1, 3 and 0. Each is 14 lower than the last, and the shadow moves down
  // by the same amount, so it stays under the feet.
  for (const [index, x] of [300, 520, 730].entries()) {
    sketch.oval(x, 812 + index * 14, 70, 10, '#000000', 'opacity=".14"')
    someone(sketch, x, 704 + index * 14, 1.75, 'run', bright[(index * 2 + 1) % 5])
  }
}

/**
 * Each outline stands on y 0 and is centred on x 0, so vase() can set it straight on a shelf. A
 * new one must be at least 68 wide between -62 and -45, or the two light bands that vase() adds
 * would stick out.
 */
const vases = [
  'M-26 0Q-70 -50 -40 -104Q-24 -128 -24 -150H24Q24 -128 40 -104Q70 -50 26 0Z',
  'M-44 0Q-64 -46 -56 -84H56Q64 -46 44 0Z',
  'M-22 0Q-46 -30 -36 -66Q-14 -90 -12 -160H12Q14 -90 36 -66Q46 -30 22 0Z',
  'M-60 0Q-74 -40 -52 -66Q-30 -84 -30 -96H30Q30 -84 52 -66Q74 -40 60 0Z',
]
const glazes = ['#d98b6a', '#7fa8a3', '#e7c9a0', '#5c7a99', '#c2615a', '#f4ead9', '#94a97b']

const vase = (sketch: Sketch, x: number, y: number, scale: number) => {
  const outline = sketch.pick(vases)
  const glaze = sketch.pick(glazes)
  sketch.group(x, y, scale, () => sketch.shape(outline, glaze).box(-34, -62, 68, 7, '#ffffff', 3, 'opacity=".35"')
    .box(-34, -48, 68, 3, '#ffffff', 1, 'opacity=".35"'))
}

const pottery: Scene = (sketch) => {
  const wall = sketch.pick(['#efe0cc', '#dfe5dc', '#eed6c8'])
  sketch.box(0, 0, 1200, 900, wall).shape('M700 0H1200V620L820 620Z', '#ffffff', 'opacity=".25"')
  // The number is the upper edge of the board, on which the vases stand. The board follows its
  // vases, and its thin shadow lies directly beneath it.
  for (const y of [230, 450]) {
    for (let x = 110; x < 1120; x += sketch.between(124, 160)) vase(sketch, x, y, sketch.between(0.75, 1.05))
    sketch.box(40, y, 1120, 18, '#a8764f', 4).box(40, y + 18, 1120, 8, '#000000', 4, 'opacity=".1"')
  }
  sketch.box(0, 700, 1200, 200, '#8b6248').box(0, 700, 1200, 12, '#ffffff', 0, 'opacity=".16"')
  sketch
    .oval(600, 800, 250, 44, '#000000', 'opacity=".18"').oval(600, 780, 232, 46, '#e8e0d4').oval(600, 772, 200, 36, '#cfc4b4')
    .shape('M486 764Q440 640 470 588H730Q760 640 714 764Q600 800 486 764Z', '#b8704e')
    .oval(600, 588, 130, 28, '#d08a66').oval(600, 592, 108, 20, '#8d5238')
    .line('M474 660Q600 700 728 660M470 710Q600 750 730 710', '#ffffff', 5, 'opacity=".25"')
    .line('M300 900Q330 720 462 672', '#f0c8a8', 58).line('M900 900Q870 720 738 672', '#f0c8a8', 58)
    .line('M272 900Q284 830 318 780', bright[3], 74).line('M928 900Q916 830 882 780', bright[3], 74)
}

const reading: Scene = (sketch) => {
  const [wall, shelf] = sketch.pick([['#35525a', '#6b4a35'], ['#5a4352', '#7a5138'], ['#e9ddc8', '#9b6d4a']])
  sketch.box(0, 0, 1200, 900, wall)
  for (let row = 0; row < 3; row++) {
    const y = 200 + row * 190
    // The loop has no step of its own: each branch must move x on, by 110 for a vase or by the
    // book's width plus 2. A book starts before 1110 and is at most 42 wide, so it ends by 1152,
    // within the shelf's end at 1160.
    for (let x = 70; x < 1110;) {
      if (sketch.random() < 0.1) {
        vase(sketch, x + 50, y, 0.75)
        x += 110
        continue
      }
      const width = sketch.between(20, 42)
      const height = sketch.between(100, 150)
      const fill = sketch.pick([...bright, ...glazes])
      sketch.box(x, y - height, width, height, fill, 3).box(x + 5, y - height + 16, width - 10, 6, '#ffffff', 2, 'opacity=".5"')
      x += width + 2
    }
    sketch.box(40, y, 1120, 18, shelf, 3)
  }
  sketch.box(0, 760, 1200, 140, shelf)
  sketch.circle(880, 500, 330, sketch.gradient(['#ffdf9a77', '#ffdf9a00'], 'radial'))
    .line('M930 840V420', '#2f2a2a', 9).shape('M860 440L890 340H970L1000 440Z', '#ffe3a3').oval(930, 842, 60, 12, '#2f2a2a')
  // Limited to three strong colours so that the chair stands out against the pale clothes and the
  // book, which uses colour 3.
  const chair = bright[sketch.pick([0, 1, 2])]
  sketch.group(620, 800, 1, () => {
    sketch.line('M-110 40L-124 76M110 40L124 76', '#4a3226', 14).box(-130, -240, 260, 250, chair, 60)
      .box(-170, -90, 70, 140, chair, 32).box(100, -90, 70, 140, chair, 32).box(-110, -60, 220, 90, '#ffffff', 24, 'opacity=".2"')
  })
  sketch.group(600, 738, 1.5, () => {
    person(sketch, 'sit', '#f2f0ea')
    sketch.shape('M22 -36L44 -44L66 -34V-14L44 -22L22 -16Z', bright[3])
  })
}

const cycling: Scene = (sketch) => {
  const light = sketch.pick(lights)
  sky(sketch, light, 230)
  cloud(sketch, sketch.between(80, 400), 160, 42)
  sketch.ridge(520, 90, light.land[0]).ridge(590, 60, light.land[1]).ridge(660, 30, light.land[2])
    .shape('M0 730Q600 660 1200 730V900H0Z', '#59616c').line('M0 815Q600 745 1200 815', '#f7efdc', 7, 'stroke-dasharray="70 50"')
  for (const [index, x] of [350, 760].entries()) {
    // The first bicycle gets one of colours 0 to 2 and the second one of 1 to 3, while the riders
    // wear 3 and 4. A rider's clothes therefore never match their own frame, whose colour the
    // helmet shares.
    const frame = bright[(index + sketch.pick([0, 1, 2])) % 5]
    sketch.group(x, 742 - index * 6, 1.35, () => {
      sketch.oval(0, 62, 130, 8, '#000000', 'opacity=".2"')
      for (const wheel of [-72, 72]) sketch.circle(wheel, 14, 44, 'none', 'stroke="#23262e" stroke-width="7"').circle(wheel, 14, 5, '#23262e')
      sketch.line('M-72 14L-30 -46L44 -46L0 16L-30 -46M0 16L-72 14M72 14L40 -66L58 -74', frame, 8).line('M-34 -56H-12', '#23262e', 9)
        .line('M-22 -62L14 -26L0 18', '#2f3a4a', 15).line('M-24 -70L22 -126', bright[(index + 3) % 5], 30)
        .line('M20 -120L34 -84L54 -74', bright[(index + 3) % 5], 11).circle(40, -152, 17, '#f0c8a8')
        .shape('M20 -156Q26 -180 48 -174Q62 -168 60 -154Z', frame)
    })
  }
}

const food: Scene = (sketch) => {
  const cloth = sketch.pick(['#e9d6bd', '#4d6b66', '#d98b6a', '#36455c'])
  sketch.box(0, 0, 1200, 900, cloth)
  for (let x = 60; x < 1200; x += 120) sketch.box(x, 0, 4, 900, '#ffffff', 0, 'opacity=".1"')
  // A plate seen from above with 16 bites of food. The farthest bite is centred at 0.56 of the
  // size and reaches 0.18 further, which is 0.74 and stays on the inner plate of 0.78.
  const dish = (x: number, y: number, size: number, filling: string[]) => {
    sketch.circle(x + 6, y + 12, size, '#000000', 'opacity=".14"').circle(x, y, size, '#fffaf1').circle(x, y, size * 0.78, '#efe5d3')
    for (let bite = 0; bite < 16; bite++) {
      const angle = sketch.between(0, 6.28)
      // The square root spreads the bites evenly over the area: a value of 0.25 lands halfway out,
      // and a quarter of the disc lies inside that. Without it they would crowd in the middle.
      const far = Math.sqrt(sketch.random()) * size * 0.56
      sketch.oval(x + far * Math.cos(angle), y + far * Math.sin(angle), size * 0.18, size * 0.11, sketch.pick(filling),
        `transform="rotate(${sketch.between(0, 180)} ${x + far * Math.cos(angle)} ${y + far * Math.sin(angle)})"`)
    }
  }
  const greens = ['#5a9a5c', '#7fb56b', '#3f7d50']
  const reds = ['#d1503f', '#e8845b', '#f2b36a']
  const pale = ['#f6e1a9', '#f0c36d', '#fff3d2']
  dish(190, 190, 140, greens)
  dish(1010, 200, 150, reds)
  dish(180, 690, 150, pale)
  dish(1020, 700, 140, [...greens, ...reds])
  dish(600, 110, 84, pale)
  sketch
    .circle(608, 480, 262, '#000000', 'opacity=".16"').circle(600, 465, 256, '#3a3d45').circle(600, 465, 232, '#c9553c')
    .shape('M368 465A232 232 0 0 1 832 465Q716 535 600 465T368 465Z', '#f3dfb5').line('M368 465Q484 395 600 465T832 465', '#3a3d45', 12)
  // Pieces reach at most 195 + 24 = 219 from the centre, inside the pot's 232. Here the distance
  // is drawn directly, without a root, so they lie denser towards the middle.
  for (let piece = 0; piece < 30; piece++) {
    const angle = sketch.between(0, 6.28)
    const far = sketch.between(30, 195)
    sketch.circle(600 + far * Math.cos(angle), 465 + far * Math.sin(angle), sketch.between(9, 24), sketch.pick([...greens, ...reds, ...pale]))
  }
  sketch.line('M860 560L1010 470M872 578L1024 490', '#7a4a30', 11)
}

const sea: Scene = (sketch) => {
  const light = sketch.pick(lights)
  sky(sketch, light, 250)
  cloud(sketch, sketch.between(60, 260), 170, 44)
  sketch.box(0, 430, 1200, 300, sketch.gradient(['#4aa3b8', '#8fd0cf']))
  for (let wave = 0; wave < 16; wave++) {
    const x = sketch.between(0, 1100)
    const y = sketch.between(450, 620)
    sketch.line(`M${x} ${y}q20 -9 40 0t40 0`, '#ffffff', 4, 'opacity=".55"')
  }
  // Sails and hull are all placed from this number, so the boat moves as one. The hull's upper
  // edge at 436 sits just below the horizon at 430.
  const boat = sketch.between(700, 980)
  sketch.shape(`M${boat} 430l8 -110l66 104Z`, '#ffffff').shape(`M${boat - 8} 430V340l-52 84Z`, bright[0])
    .shape(`M${boat - 74} 436H${boat + 84}L${boat + 56} 462H${boat - 50}Z`, '#46505e')
  // The same shoreline is drawn twice. The white one lies 22 higher at both edges, and the sand
  // over it leaves only a strip of foam showing.
  sketch.shape('M0 690Q220 630 480 690T1200 660V900H0Z', '#ffffff', 'opacity=".8"').shape('M0 712Q230 650 490 710T1200 682V900H0Z', '#f4deb3')
  const [one, two] = [sketch.pick(bright.slice(0, 5)), '#fff7ea']
  sketch.group(350, 790, 1, () => {
    sketch.oval(30, 20, 170, 22, '#b98f5a', 'opacity=".35"').line('M0 14L34 -250', '#f7efe0', 9)
    sketch.shape('M-150 -170Q-90 -330 50 -310Q190 -280 210 -120Z', one).shape('M-58 -156Q-30 -290 50 -310Q110 -270 116 -134Z', two)
  })
  someone(sketch, 560, 756, 1.2, 'sit')
  someone(sketch, 800, 735, 1.2, 'cheer')
  someone(sketch, 900, 742, 1.2, 'walk')
  sketch.circle(860, 590, 20, bright[1])
}

const city: Scene = (sketch) => {
  const light = sketch.pick(lights)
  sky(sketch, light, 190)
  skyline(sketch, 600, light.land[0], 380)
  const walls = ['#e8a87c', '#f3dcb6', '#c96f5a', '#8fb5a8', '#e9c46a', '#d9cfc0']
  // The house number chooses both the wall and the awning. It starts at random but rises by one
  // per house, so two neighbours never share a wall colour. The step of x is at the end of the
  // body, because the width is known only there.
  for (let x = -20, house = sketch.pick([0, 1, 2, 3]); x < 1200; house++) {
    const width = sketch.between(190, 260)
    const top = sketch.between(300, 400)
    const wall = walls[house % walls.length]
    sketch.box(x, top, width, 720 - top, wall).box(x - 6, top - 14, width + 12, 20, '#5d4a44', 3)
    // Rows of windows are 92 apart and may begin just above 560. With the roof at 320 they start
    // at 350, 442 and 534, and the last reaches below 592, where the awning drawn afterwards
    // covers it.
    for (let y = top + 30; y < 560; y += 92) {
      for (let window = x + 24; window < x + width - 46; window += 66) {
        sketch.box(window, y, 40, 58, '#fdf3dc', 20).box(window + 5, y + 6, 30, 52, '#6f93a3', 15).box(window - 4, y + 56, 48, 6, '#fdf3dc')
      }
    }
    sketch.box(x + 20, 612, width - 40, 108, '#3f4a52', 6).box(x + 30, 632, width - 60, 88, '#ffe9b5', 4)
    for (let stripe = 0; stripe * 24 < width - 30; stripe++) {
      sketch.box(x + 14 + stripe * 24, 592, 24, 36, stripe % 2 ? '#fffaf0' : bright[house % 5], 0)
    }
    x += width
  }
  sketch.box(0, 718, 1200, 182, '#cfc6b8').box(0, 718, 1200, 12, '#b3a898').line('M0 800H1200', '#b3a898', 3)
  for (const x of [150, 640, 1080]) tree(sketch, x, 750, 250, light.land[2])
  for (const [index, x] of [330, 410, 820].entries()) someone(sketch, x, 748, 1.45, index === 1 ? 'stand' : 'walk')
}

const exhibition: Scene = (sketch) => {
  sketch.box(0, 0, 1200, 900, sketch.gradient(['#f5f1ea', '#e9e2d6'])).shape('M0 660H1200V900H0Z', '#c9b8a2')
    .shape('M0 660H1200V676H0Z', '#ffffff')
  // The three pictures are centred on 225, 600 and 975, so the wall is symmetrical. The middle one
  // is wider, hangs higher and is taller. Its light is painted first and falls behind the frame.
  for (const [index, [x, width]] of ([[90, 270], [430, 340], [840, 270]] as const).entries()) {
    const top = index === 1 ? 130 : 180
    const height = index === 1 ? 380 : 320
    sketch.shape(`M${x + width / 2 - 30} 0L${x - 60} 620H${x + width + 60}L${x + width / 2 + 30} 0Z`, '#ffffff', 'opacity=".4"')
    sketch.box(x + 8, top + 12, width, height, '#000000', 4, 'opacity=".14"').box(x, top, width, height, '#4a4038', 3)
      .box(x + 12, top + 12, width - 24, height - 24, sketch.pick(['#f3dcb6', '#27435a', '#d9e3dc', '#f0c9bb']))
    for (let stroke = 0; stroke < 5; stroke++) {
      const size = sketch.between(24, 62)
      // The margin of 84 keeps the marks on the canvas inside the frame. The largest box measures
      // 124 by 62, so when turned it reaches at most about 69 from its centre, and the frame takes
      // another 12, together 81.
      const centre = sketch.between(x + 84, x + width - 84)
      const y = sketch.between(top + 84, top + height - 84)
      if (stroke % 2) sketch.circle(centre, y, size, sketch.pick(bright), 'opacity=".9"')
      else sketch.box(centre - size, y - size / 2, size * 2, size, sketch.pick(bright), stroke * 6, `transform="rotate(${sketch.between(-30, 30)} ${centre} ${y})"`)
    }
  }
  sketch.box(440, 770, 320, 26, '#7b5a44', 6).box(470, 796, 14, 60, '#5c4334').box(716, 796, 14, 60, '#5c4334')
  for (const x of [230, 330, 920]) {
    sketch.oval(x, 812, 44, 8, '#000000', 'opacity=".14"')
    someone(sketch, x, 706, 1.7, 'stand')
  }
}

const frisbee: Scene = (sketch) => {
  const light = lights[sketch.pick([1, 3])]
  sky(sketch, light, 210)
  cloud(sketch, 130, 210, 50)
  cloud(sketch, 820, 150, 42)
  skyline(sketch, 480, light.land[0], 190)
  // The trees stand at 520 and the lawn begins at 510 and is painted next, so it hides the ends of
  // the trunks and no tree seems to float.
  for (let x = 0; x < 1230; x += sketch.between(90, 140)) tree(sketch, x, 520, sketch.between(130, 190), light.land[2])
  sketch.box(0, 510, 1200, 390, sketch.gradient(['#8cc474', '#5fa35e']))
  // Mown stripes that run together towards the horizon: near the viewer they are 120 wide and 240
  // apart, at the far end 35 and 70. The width is half the distance at both ends, which keeps the
  // perspective right.
  for (let stripe = 0; stripe < 6; stripe++) {
    sketch.shape(`M${stripe * 240 - 60} 900L${420 + stripe * 70} 510H${455 + stripe * 70}L${stripe * 240 + 60} 900Z`, '#ffffff', 'opacity=".08"')
  }
  const disc = sketch.pick(bright.slice(0, 5))
  sketch.line('M470 560Q580 420 720 430', '#ffffff', 5, 'stroke-dasharray="4 22" opacity=".8"')
    .oval(760, 432, 52, 15, disc, 'transform="rotate(8 760 432)"').oval(760, 428, 32, 7, '#ffffff', 'opacity=".5"')
  // Without "as const" the poses would widen to plain strings and mix with the numbers, and the
  // compiler would refuse them as a Pose.
  for (const [x, y, pose] of [[400, 690, 'run'], [850, 640, 'cheer'], [1020, 750, 'run'], [190, 760, 'cheer']] as const) {
    sketch.oval(x, y + 108, 70, 11, '#000000', 'opacity=".16"')
    someone(sketch, x, y, 1.7, pose)
  }
}

const yoga: Scene = (sketch) => {
  const wall = sketch.pick(['#f0e2d3', '#dde7df', '#ece1ea'])
  sketch.box(0, 0, 1200, 900, wall).circle(600, 320, 230, sketch.pick(['#f2b79b', '#f4d58d', '#a9cbb7']))
    .box(0, 690, 1200, 210, '#c79f78').line('M0 760H1200M0 830H1200', '#b48a63', 3)
  plant(sketch, 140, 730, 250, '#fffaf0')
  plant(sketch, 1070, 730, 210, '#d98b6a')
  for (const [index, x] of [330, 600, 870].entries()) {
    const clothes = bright[(index + 2) % 5]
    // The middle figure sits 40 lower than the other two. Legs come before the body and arms
    // before the head, so the joints are covered. The mat repeats the clothes' colour, half
    // transparent.
    sketch.group(x, 735 + (index % 2) * 40, 1.5, () => {
      sketch.shape('M-96 26H96L84 6H-84Z', clothes, 'opacity=".55"')
        .line('M-56 6Q-30 -18 0 -4Q30 -18 56 6M-56 8H50', '#3b4252', 19)
        .line('M-14 -76L-46 -130L0 -182M14 -76L46 -130L0 -182', '#f0c8a8', 10)
        .shape('M-19 -84Q0 -92 19 -84L14 -6H-14Z', clothes).circle(0, -112, 18, '#f0c8a8')
        .shape('M-19 -112A19 19 0 0 1 19 -112Q0 -126 -19 -112Z', '#2b2320').circle(0, -134, 8, '#2b2320')
    })
  }
}

const climbing: Scene = (sketch) => {
  const [wall, other] = sketch.pick([['#d9cfc3', '#c7bbac'], ['#39506b', '#2f435b'], ['#e7a977', '#d89664']])
  sketch.box(0, 0, 1200, 900, wall).shape('M0 0H420L300 480L460 900H0Z', other).shape('M860 0H1200V900H760L900 430Z', other)
  for (let hold = 0; hold < 90; hold++) {
    const x = sketch.between(20, 1180)
    const y = sketch.between(20, 800)
    const size = sketch.between(13, 34)
    sketch.shape(`M${x - size} ${y}Q${x - size} ${y - size} ${x} ${y - size * 0.8}T${x + size} ${y + size * 0.2}Q${x} ${y + size} ${x - size} ${y}Z`,
      sketch.pick(bright.slice(0, 5)))
  }
  sketch.box(0, 820, 1200, 80, '#2f3a4a').box(0, 820, 1200, 10, bright[1])
  // The rope ends at 622, 420, near the climber, who is drawn after it and covers its end. The two
  // people on the mat are about half as large, and with feet near 826 they stand just below its
  // edge at 820.
  sketch.line('M640 0Q650 240 622 420', '#fffaf0', 6)
  someone(sketch, 620, 480, 2.5, 'climb')
  someone(sketch, 300, 745, 1.3, 'stand')
  someone(sketch, 390, 745, 1.3, 'cheer')
}

const flowers: Scene = (sketch) => {
  const [wall, table] = sketch.pick([['#f6e4dc', '#b98468'], ['#dfe9e4', '#9b7a62'], ['#f5ebcf', '#a87f5f']])
  sketch.box(0, 0, 1200, 900, wall).shape('M0 0H620L900 690H0Z', '#ffffff', 'opacity=".3"').box(0, 690, 1200, 210, table)
  const petals = ['#e8727f', '#f3a6b4', '#f6c65b', '#ffffff', '#b99bd6', '#ef8b5e']
  for (const [x, scale] of [[250, 0.8], [600, 1.25], [950, 0.85]]) {
    const vaseFill = sketch.pick(glazes)
    sketch.group(x, 760, scale, () => {
      for (let stem = 0; stem < 11; stem++) {
        // Stems are spread 36 apart around the middle, and each step outwards lowers the bloom by
        // 26, which gives the bunch a round top. The middle bloom lies between -390 and -540, the
        // outermost ones between -260 and -410.
        const [sx, sy] = [(stem - 5) * 36 + sketch.between(-10, 10), -390 - sketch.between(0, 150) + Math.abs(stem - 5) * 26]
        sketch.line(`M0 -150Q${sx / 3} ${sy / 1.6} ${sx} ${sy}`, '#5b8f62', 6)
          .oval(sx * 0.7, sy * 0.74, 26, 10, '#74a86f', `transform="rotate(${stem * 30} ${sx * 0.7} ${sy * 0.74})"`)
        const petal = sketch.pick(petals)
        const size = sketch.between(20, 34)
        // One petal above the centre is repeated six times, turned around the bloom by 60 degrees
        // each time. The yellow circle comes after the loop to cover the point where they meet.
        for (let turn = 0; turn < 360; turn += 60) {
          sketch.oval(sx, sy - size * 0.8, size * 0.55, size * 0.85, petal, `transform="rotate(${turn} ${sx} ${sy})"`)
        }
        sketch.circle(sx, sy, size * 0.42, '#f7d774')
      }
      // The vase is painted after the flowers: all stems start at -150, below its rim at -200, and
      // would otherwise show in front of it.
      sketch.oval(0, 6, 110, 16, '#000000', 'opacity=".14"').shape('M-70 0Q-104 -100 -56 -200H56Q104 -100 70 0Z', vaseFill)
        .shape('M-50 -20Q-74 -100 -40 -180', 'none', 'stroke="#ffffff" stroke-width="10" opacity=".35" stroke-linecap="round"')
    })
  }
}

const stargazing: Scene = (sketch) => {
  const [top, middle] = sketch.pick([['#0d1437', '#3b3f86'], ['#0b2239', '#2d6a86'], ['#1c1238', '#6a3f86']])
  sketch.box(0, 0, 1200, 900, sketch.gradient([top, middle, '#e7a07c']))
  sketch.group(620, 300, 1, () => sketch.oval(0, 0, 720, 110, sketch.gradient(['#ffffff44', '#ffffff00'], 'radial')), -28)
  stars(sketch, 260, 620)
  sketch.line('M240 130L330 190L420 176L500 250L610 240M500 250L520 330', '#ffffff', 2, 'opacity=".5"')
  // These points repeat the corners of the line above by hand, so a star that is moved has to be
  // moved in both places.
  for (const [x, y] of [[240, 130], [330, 190], [420, 176], [500, 250], [610, 240], [520, 330]]) sketch.circle(x, y, 6, '#ffffff')
  sketch.line('M930 90L800 190', '#ffffff', 4, 'opacity=".8"').peaks(720, 150, '#2a2c5c', 4).shape('M0 760Q400 660 800 740T1200 720V900H0Z', '#14183a')
  sketch.group(640, 640, 1.3, () =>
    sketch.line('M0 20L-44 108M0 20L44 108M0 20V104', '#cdd3e6', 7)
      .group(0, 10, 1, () => sketch.box(-70, -17, 150, 34, '#f2f0ea', 8).box(70, -22, 28, 44, bright[0], 6).box(-94, -9, 28, 18, '#8d97b3', 4), -38))
  someone(sketch, 520, 690, 1.35, 'stand')
  someone(sketch, 800, 690, 1.35, 'stand')
  someone(sketch, 880, 694, 1.35, 'cheer')
}

const theatre: Scene = (sketch) => {
  const [curtain, fold] = sketch.pick([['#a5323f', '#81222f'], ['#2f5d62', '#224649'], ['#6a3d75', '#502b5a']])
  sketch.box(0, 0, 1200, 900, '#1d1622').oval(600, 720, 620, 190, sketch.gradient(['#ffe5ae', '#ffe5ae00'], 'radial'))
    .shape('M520 0L260 740H940L680 0Z', sketch.gradient(['#fff2cc88', '#fff2cc11'])).box(0, 730, 1200, 170, '#7a5138').box(0, 730, 1200, 12, '#a8764f')
  // Both curtains come from one drawing. For the second side the group maps x to 1200 - x, so the
  // inner edge at 360 lands at 840. The group opened in this loop is closed after the tie, before
  // the next side begins.
  for (const side of [0, 1]) {
    sketch.add(`<g transform="${side ? 'translate(1200 0) scale(-1 1)' : ''}">`)
      .shape('M0 0H360Q340 360 150 470Q190 620 170 770H0Z', curtain)
    // The folds draw together towards the tie: one at 50 ends up at 35 by height 470, and one at
    // 260 at 140, just inside the curtain's edge at 150.
    for (const x of [50, 120, 190, 260]) sketch.line(`M${x} 0Q${x} 330 ${x * 0.5 + 10} 470Q${x * 0.5 + 20} 620 ${x * 0.5 + 6} 760`, fold, 12)
    sketch.line('M0 480Q90 510 158 468', '#f0c35d', 20).add('</g>')
  }
  sketch.box(0, 0, 1200, 60, fold)
  // The scallops begin at 56, four above the lower edge of the band, so no seam shows. Twelve of
  // them, each 100 wide, fill the width exactly.
  for (let x = 0; x < 1200; x += 100) sketch.shape(`M${x} 56h100q-50 84 -100 0Z`, curtain)
  someone(sketch, 470, 660, 2, 'cheer')
  someone(sketch, 610, 660, 2, 'stand')
  someone(sketch, 740, 660, 2, 'walk')
}

/**
 * The keys are the theme names used in picture addresses, and index.ts looks them up here, so
 * renaming one breaks its old address. The names avatar and icon are handled before that lookup,
 * and a scene called either would not be reached.
 */
export const scenes = {
  landscape, hiking, camping, music, coffee, boardgame, film, running, pottery, reading, cycling, food, sea, city,
  exhibition, frisbee, yoga, climbing, flowers, stargazing, theatre,
}

/**
 * Taken from the table itself, so a scene added there becomes a valid theme for cover() without
 * another list to keep in step.
 */
export type Theme = keyof typeof scenes
