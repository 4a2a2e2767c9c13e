// A word of our own prompts that is taken for a name would be replaced in each request, or stop it.

import { expect, test } from 'vitest'
import { discoverNames } from '../../main/privacy/partyDiscovery'
import { readOwnTexts } from './ownTexts'

test('the program names nobody in what it writes to a model', () => {
  const found = readOwnTexts().flatMap(({ file, text }) => {
    const { terms, unsure, identifiers } = discoverNames(text)
    const words = [...terms.map(({ value }) => value), ...unsure, ...identifiers.keys()]
    // An example tells the assistant how to fill in a form.
    return words.some((word) => word !== '张三') ? `${file}: ${words.join(' ')}` : []
  })
  expect(found).toEqual([])
})
