// The docs lead a newcomer through the files: a link that leads nowhere fails here.

import { execFileSync } from 'node:child_process'
import fs from 'node:fs'
import path from 'node:path'
import { expect, test } from 'vitest'

const project = path.resolve(import.meta.dirname, '..')

test('every file that the docs name exists', () => {
  const files = execFileSync('git', ['ls-files', '--cached', '--others', '--exclude-standard', '*.md'], {
    cwd: project,
  })
  const missing = files
    .toString()
    .trim()
    .split('\n')
    .flatMap((file) => namedFiles(file).map((target) => ({ file, target })))
    .filter(({ target }) => !fs.existsSync(path.join(project, target)))
  expect(missing).toEqual([])
})

/** The targets of links, and paths of source files written as code; both from the project's folder. */
function namedFiles(file: string): string[] {
  const text = fs.readFileSync(path.join(project, file), 'utf8')
  const links = [...text.matchAll(/\]\((?!\w+:|#)([^)#]+)/g)].map(([, link = '']) =>
    path.join(path.dirname(file), link),
  )
  const sources = [...text.matchAll(/`((?:main|bridge|renderer|shared|desktop|scripts|e2e|bench)\/[\w/.-]+)`/g)]
  return [...links, ...sources.map(([, source = '']) => source)]
}
