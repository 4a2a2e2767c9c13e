// A class that its style sheet lacks is no error anywhere: the page only looks wrong.

import { expect, test, vi } from 'vitest'

/** What these tests need of Node, whose types the pages leave out. */
type FileSystem = {
  readdirSync(path: string, options: { recursive: true }): string[]
  readFileSync(path: string, encoding: 'utf8'): string
}
const { readdirSync, readFileSync } = await vi.importActual<FileSystem>('node:fs')

test('each class that a page names stands in its style sheet', () => {
  const files = readdirSync('renderer', { recursive: true }).filter((file) => /\.tsx?$/.test(file))
  expect(files.flatMap(findMissingClasses)).toEqual([])
})

function findMissingClasses(file: string): string[] {
  const text = readFileSync(`renderer/${file}`, 'utf8')
  return Array.from(text.matchAll(/^import (\w+) from '([^']+\.module\.css)'/gm)).flatMap(([, name, sheet = '']) => {
    const css = readFileSync(`renderer/${file}/../${sheet}`.replace(/[^/]+\/\.\.\//, ''), 'utf8')
    const named = new Set(
      Array.from(text.matchAll(new RegExp(`(?<![\\w./])${name}\\.(\\w+)`, 'g')), ([, found]) => found),
    )
    return [...named].filter((found) => !css.includes(`.${found}`)).map((found) => `${file}: ${name}.${found}`)
  })
}
