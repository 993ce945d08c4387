/** A small kit for flat illustrations: every picture comes from its number, so it is the same each time. */

export class Sketch {
  /**
   * Kept in painting order: what is added later covers what came before.
   */
  private readonly parts: string[] = []
  /**
   * Held apart from the parts because they go into `defs`; their number also gives the next id.
   */
  private readonly gradients: string[] = []
  /**
   * State of the generator, which must never be zero: shifts and xors would keep it there for
   * good.
   */
  private seed: number

  constructor(number: number) {
    // The product is cut to 32 bits, and a zero, as number 0 gives, becomes 1. Four rounds are
    // then thrown away to stir the bits before a value is used.
    this.seed = (number * 2_654_435_761) >>> 0 || 1
    for (let round = 0; round < 4; round++) this.random()
  }

  /**
   * A 32-bit xorshift; the result is at least 0 and below 1. Each call moves the state on, so
   * adding, dropping or reordering calls changes whatever is drawn afterwards.
   */
  random() {
    this.seed ^= this.seed << 13
    this.seed ^= this.seed >>> 17
    this.seed ^= this.seed << 5
    // The xors leave a signed number; the shift by zero makes it unsigned before the division.
    return (this.seed >>> 0) / 2 ** 32
  }

  between(least: number, most: number) {
    // Rounded to one decimal: between 10 and 20, a draw of 0.337 gives 13.4.
    return Math.round((least + this.random() * (most - least)) * 10) / 10
  }

  pick<T>(choices: readonly T[]): T {
    // The draw stays below 1, so the index stays inside the list, which mustn't be empty.
    return choices[Math.floor(this.random() * choices.length)]
  }

  /** A fill that runs from top to bottom, or outwards from the middle. */
  gradient(colours: readonly string[], shape: 'linear' | 'radial' = 'linear') {
    const id = `g${this.gradients.length}`
    // Stops are spread evenly, three colours at 0, 0.5 and 1, so at least two are needed. Nine
    // characters mean #rrggbbaa, whose last two turn into an opacity: #ffffff80 gives 128/255,
    // about 0.5.
    const stops = colours.map((colour, index) =>
      `<stop offset="${index / (colours.length - 1)}" ${colour.length === 9
        ? `stop-color="${colour.slice(0, 7)}" stop-opacity="${parseInt(colour.slice(7), 16) / 255}"`
        : `stop-color="${colour}"`}/>`).join('')
    // A linear gradient runs from left to right by default; these two values turn it downwards.
    const direction = shape === 'linear' ? ' x2="0" y2="1"' : ''
    this.gradients.push(`<${shape}Gradient id="${id}"${direction}>${stops}</${shape}Gradient>`)
    return `url(#${id})`
  }

  add(markup: string) {
    this.parts.push(markup)
    return this
  }

  circle(x: number, y: number, radius: number, fill: string, more = '') {
    return this.add(`<circle cx="${x}" cy="${y}" r="${radius}" fill="${fill}" ${more}/>`)
  }

  oval(x: number, y: number, width: number, height: number, fill: string, more = '') {
    return this.add(`<ellipse cx="${x}" cy="${y}" rx="${width}" ry="${height}" fill="${fill}" ${more}/>`)
  }

  box(x: number, y: number, width: number, height: number, fill: string, round = 0, more = '') {
    return this.add(
      `<rect x="${x}" y="${y}" width="${width}" height="${height}" rx="${round}" fill="${fill}" ${more}/>`)
  }

  shape(path: string, fill: string, more = '') {
    return this.add(`<path d="${path}" fill="${fill}" ${more}/>`)
  }

  line(path: string, colour: string, width: number, more = '') {
    return this.add(`<path d="${path}" fill="none" stroke="${colour}" stroke-width="${width}"
      stroke-linecap="round" stroke-linejoin="round" ${more}/>`)
  }

  /** What `draw` adds is moved, scaled and turned as one. */
  group(x: number, y: number, scale: number, draw: () => void, turn = 0) {
    // SVG applies the list from the right: scale, then turn, then move. The group's own origin
    // thus lands on x, y whatever the scale. `draw` has to add to this same sketch to end up
    // inside.
    this.add(`<g transform="translate(${x} ${y}) rotate(${turn}) scale(${scale})">`)
    draw()
    return this.add('</g>')
  }

  /** A soft ridge across the whole width, filled down to the bottom. */
  ridge(y: number, height: number, fill: string, steps = 5) {
    const width = 1200 / steps
    let path = `M0 900V${y + this.between(-height, height) / 2}`
    for (let step = 0; step < steps; step++) {
      // `S` mirrors the previous control point, which keeps the joints smooth. With 5 steps each
      // is 240 wide; the line passes within half of `height` around `y`, while control points may
      // lie a whole `height` away.
      path += `S${step * width + width * 0.6} ${y + this.between(-height, height)} ${(step + 1) * width} ${
        y + this.between(-height, height) / 2}`
    }
    return this.shape(`${path}V900Z`, fill)
  }

  /** Pointed mountains. */
  peaks(y: number, height: number, fill: string, count = 4) {
    let path = `M0 900V${y}`
    for (let peak = 0; peak < count; peak++) {
      const left = (peak * 1200) / count
      const top = y - this.between(height * 0.4, height)
      // With 4 peaks each takes 300: the tip lies near 150, up to 40 to either side, and rises 40
      // to 100 percent of `height` above `y`. The valley at 300 stays within a quarter of it.
      path += `L${left + 600 / count + this.between(-40, 40)} ${top}L${left + 1200 / count} ${y - this.between(0, height / 4)}`
    }
    return this.shape(`${path}V900Z`, fill, 'stroke-linejoin="round"')
  }

  /** The frame crops the drawing around its middle. */
  svg(width: number, height: number, view = '0 0 1200 900') {
    return `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}" viewBox="${view}" ` +
      `preserveAspectRatio="xMidYMid slice"><defs>${this.gradients.join('')}</defs>${this.parts.join('')}</svg>`
  }
}

export type Pose = 'stand' | 'walk' | 'run' | 'sit' | 'cheer' | 'climb'

/**
 * Paths start from hips at 0, 0 with negative y upwards, so shoulders lie near -56 and raised
 * hands near -100.
 */
const limbs: Record<Pose, { legs: string; arms: string }> = {
  stand: { legs: 'M-7 0L-9 62M7 0L9 62', arms: 'M-15 -56L-22 -6M15 -56L22 -6' },
  walk: { legs: 'M0 0L-20 60M0 0L14 30L22 60', arms: 'M-6 -56L-24 -14M6 -56L22 -18' },
  run: { legs: 'M0 0L-22 24L-50 20M0 0L26 18L18 56', arms: 'M0 -56L-26 -36L-14 -14M4 -56L24 -34L42 -50' },
  sit: { legs: 'M-6 0L34 2L36 44M6 0L44 4L48 44', arms: 'M-10 -54L-4 -20L26 -16M12 -54L18 -22L36 -20' },
  cheer: { legs: 'M-7 0L-12 62M7 0L12 62', arms: 'M-14 -58L-34 -104M14 -58L36 -100' },
  climb: { legs: 'M-6 0L-34 22L-26 56M6 0L30 30L44 58', arms: 'M-12 -58L-40 -92M12 -58L34 -104' },
}

/** A small person without a face; the feet stand at 0, 62. */
export const person = (sketch: Sketch, pose: Pose, clothes: string, trousers = '#2f3a4a', skin = '#f0c8a8') => {
  const { legs, arms } = limbs[pose]
  // Limbs come first so that the body covers their upper ends, and the hair comes last, over the
  // head.
  sketch
    .line(legs, trousers, 13)
    .line(arms, clothes, 10)
    .shape('M-17 -62Q0 -72 17 -62L13 4H-13Z', clothes)
    .circle(0, -86, 15, skin)
    .shape('M-16 -86A16 16 0 0 1 16 -88Q6 -96 -4 -92Q-14 -90 -16 -86Z', '#2b2320')
}
