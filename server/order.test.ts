import { posix } from 'node:path'
import { expect, it } from 'vitest'

const sources = import.meta.glob<string>(['./**/*.ts', '!./**/*.test.ts'], { query: '?raw', import: 'default', eager: true })

type Import = [from: string, to: string]

const imports = Object.entries(sources).flatMap(([file, source]) =>
  [...source.matchAll(/\bfrom '(\.[^']*)'/g)].map(([, path]): Import => {
    const found = `./${posix.join(posix.dirname(file), path!)}`
    return [file, [`${found}.ts`, `${found}/index.ts`].find((name) => name in sources) ?? `${path} of ${file}`]
  }))

/** Takes away what nothing leads to, and what leads nowhere, until only circles and the ways between them are left. */
const circles = (all: Import[]): Import[] => {
  const [from, to] = [new Set(all.map(([file]) => file)), new Set(all.map(([, file]) => file))]
  const left = all.filter((one) => to.has(one[0]) && from.has(one[1]))
  return left.length === all.length ? left : circles(left)
}

const family = (file: string) => file.split('/')[1]!

it('no file and no family needs what needs it', () => {
  expect(imports.filter(([, to]) => !(to in sources))).toEqual([])
  expect(circles(imports)).toEqual([])
  const between = imports.filter(([from, to]) => family(from) !== family(to))
  const knotted = circles(between.map(([from, to]) => [family(from), family(to)])).map(String)
  expect(between.filter(([from, to]) => knotted.includes(`${family(from)},${family(to)}`))).toEqual([])
})
