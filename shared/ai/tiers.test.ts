import { expect, test } from 'vitest'
import { AI_TIERS, parseAiTier, tierBlockMessage, tierCopy } from './tiers'

test('only the deep tier is ever refused, for the local switch before the other', () => {
  const blocked = (overseasDisabled: boolean, localOnly: boolean) =>
    AI_TIERS.map((tier) => tierBlockMessage(tier, { overseasDisabled, localOnly }))
  expect(blocked(false, false)).toEqual([null, null, null])
  expect(blocked(true, true)).toEqual([null, expect.stringContaining('仅本地模型'), null])
  expect(blocked(true, false)).toEqual([null, expect.stringContaining('不走境外通道'), null])
})

test('an unknown tier is the fast one, and other words for the deep one still say where the material goes', () => {
  expect(['DEEP', '', 3, 'long'].map(parseAiTier)).toEqual(['fast', 'fast', 'fast', 'long'])
  for (const variant of [undefined, 'strong_model']) {
    expect(tierCopy('deep', variant).description).toContain('经由境外模型服务，材料按隐私设置处理后出境。')
  }
})
