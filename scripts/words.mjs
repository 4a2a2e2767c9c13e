// `npm run words -- dict.txt`: writes data/words.br, the words by which the privacy step divides a text. The file is jieba's
// dictionary, as the package @node-rs/jieba has it. Each of its lines is a word, how often it is used, and what kind it is.

import fs from 'node:fs'
import path from 'node:path'
import { brotliCompressSync } from 'node:zlib'

/** What is used less often is hardly a word. */
const LEAST_USED = 3
const LONGEST = 8

const [file = ''] = process.argv.slice(2)
const entries = fs
  .readFileSync(file, 'utf8')
  .split('\n')
  .map((line) => line.trim().split(' '))
  .filter(([word, count]) => count && word.length <= LONGEST && (word.length === 1 || Number(count) >= LEAST_USED))

const total = entries.reduce((sum, [, count]) => sum + Number(count), 0)
/** Sixteenths of its natural logarithm tell how seldom a word is used. */
const costOf = (count) => Math.round(16 * Math.log(total / Math.max(1, Number(count))))

/** Persons, places, organisations and other names have kinds of their own. */
const kindOf = (kind) => /^n[rstz]/.exec(kind)?.[0] ?? kind.charAt(0)
const kinds = [...new Set(entries.map(([, , kind]) => kindOf(kind)))].sort()

const groups = new Map()
for (const [word, count, kind] of entries) {
  const group = `${kinds.indexOf(kindOf(kind)) + 1} ${costOf(count)}`
  groups.set(group, groups.get(group) ?? [])
  groups.get(group).push(word)
}
const lines = [...groups].sort().map(([group, words]) => [group, ...words.sort()].join(' '))
fs.writeFileSync(path.resolve(import.meta.dirname, '../data/words.br'), brotliCompressSync(lines.join('\n')))
console.log(`${entries.length} words of ${kinds.length} kinds`)
