import { expect, test } from 'vitest'
import { formatBytes, snippetAround, splitCommaList } from './text'

test.each([
  [0, '1 KB'],
  [1536, '2 KB'],
  [1_048_575, '1024 KB'],
  [1_048_576, '1.0 MB'],
  [5_500_000, '5.2 MB'],
])('%i bytes are %s', (bytes, shown) => expect(formatBytes(bytes)).toBe(shown))

test('commas of either width separate tags', () => {
  expect(splitCommaList(' 合同, ,违约，解除 ')).toEqual(['合同', '违约', '解除'])
})

test('a snippet shows the query with its surroundings, or how the text begins', () => {
  const text = `${'前'.repeat(30)}违约金${'后'.repeat(60)}`
  expect(snippetAround(text, '违约金')).toBe(`${'前'.repeat(14)}违约金${'后'.repeat(40)}`)
  expect(snippetAround(text, '定金')).toBe(text.slice(0, 60))
})
