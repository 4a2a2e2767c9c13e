// The look holds together as long as every style sheet takes its values from theme.css, and these can be read.

import { expect, test, vi } from 'vitest'

/** What these tests need of Node, whose types the pages leave out. */
type FileSystem = {
  readdirSync(path: string, options: { recursive: true }): string[]
  readFileSync(path: string, encoding: 'utf8'): string
}
const { readdirSync, readFileSync } = await vi.importActual<FileSystem>('node:fs')
const theme = readFileSync('renderer/ui/theme.css', 'utf8')

const styleSheets = readdirSync('renderer', { recursive: true }).filter(
  (path) => path.endsWith('.css') && !path.endsWith('theme.css'),
)
const findIn = (find: (css: string) => string[]) =>
  styleSheets.flatMap((path) => find(readFileSync(`renderer/${path}`, 'utf8')).map((found) => `${path}: ${found}`))

test('no other style sheet holds a colour, size or duration of its own', () => {
  expect(findIn(findRawValues), 'use a variable of theme.css, or add one').toEqual([])
})

test('what scrolls sideways, such as a wide table, never widens the page around it', () => {
  const findWidening = (css: string) =>
    (css.match(/[^{}]+{[^{}]*overflow-x: auto[^{}]*}/g) ?? []).filter((rule) => !rule.includes('contain: inline-size'))
  expect(findIn(findWidening), 'add contain: inline-size').toEqual([])
})

const RAW_VALUE = /#[0-9a-f]{3,8}\b|\b(?:rgb|hsl|oklch)a?\(|\b(?:white|black)\b(?!-)|\b[\d.]+(?:px|rem|pt|ms|s)\b/gi

/** Only values count: a media query can't use variables, and an id in a selector is no colour. */
function findRawValues(css: string): string[] {
  const declarations = css.match(/[\w-]+:[^;{}]+;/g) ?? []
  return declarations.filter((declaration) => declaration.match(RAW_VALUE))
}

const light = variablesOf(':root {')
const dark = { ...light, ...variablesOf(":root[data-theme='dark'] {") }

const grounds = ['ground', 'surface', 'surface-floating']
const onEach = (texts: string[], places: string[]) => texts.flatMap((text) => places.map((place) => [text, place]))
const readable = [
  ...onEach(['ink', 'ink-soft', 'ink-faint'], [...grounds, 'surface-sunken']),
  ...onEach(['accent', 'danger', 'warning', 'success'], grounds),
  ...onEach(['note-red', 'note-green', 'note-orange', 'note-blue'], grounds),
  ...['accent', 'danger', 'warning', 'success'].map((tone) => [tone, `${tone}-soft`]),
  ...onEach(['on-accent'], ['accent', 'accent-strong']),
  ['ink', 'search-mark'],
]

test.each([
  ['light', light],
  ['dark', dark],
])('in the %s theme every text can be read and every field be seen', (_name, colours) => {
  const tooFaint = (pairs: string[][], least: number) =>
    pairs.filter(([front = '', back = '']) => !(contrast(colours[front], colours[back]) >= least))
  expect(tooFaint(readable, 4.5)).toEqual([])
  expect(tooFaint(onEach(['line-field'], grounds), 3)).toEqual([])
})

function variablesOf(selector: string): Record<string, string> {
  const [block = ''] = theme.slice(theme.indexOf(selector)).split('}')
  return Object.fromEntries(Array.from(block.matchAll(/--([\w-]+): (#[0-9a-f]{6});/g), ([, name, hex]) => [name, hex]))
}

/** The ratio of WCAG 2; not a number when a colour is missing. */
function contrast(first = '', second = ''): number {
  const [darker = 0, lighter = 0] = [luminance(first), luminance(second)].sort((left, right) => left - right)
  return (lighter + 0.05) / (darker + 0.05)
}

function luminance(hex: string): number {
  const [red = 0, green = 0, blue = 0] = [1, 3, 5].map((start) => {
    const channel = Number.parseInt(hex.slice(start, start + 2), 16) / 255
    return channel <= 0.04045 ? channel / 12.92 : ((channel + 0.055) / 1.055) ** 2.4
  })
  return 0.2126 * red + 0.7152 * green + 0.0722 * blue
}
