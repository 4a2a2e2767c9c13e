import { expect, test } from 'vitest'
import { asSeen } from './cleanName'

test('what web pages and JSON write in signs is read as characters, and what they need stays', () => {
  expect(asSeen(String.raw`&nbsp;&#29579;&#x6d69;, \u738b\u6d69 "\\u738b" \u0022 &quot;&lt; \ud842 &#99999999;`)).toBe(
    String.raw` 王浩, 王浩 "王" \u0022 &quot;&lt; \ud842 &#99999999;`,
  )
})
