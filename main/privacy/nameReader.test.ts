// The same word is a name in one sentence and none in another.

import { expect, test } from 'vitest'
import { readNames } from './nameReader'

/**
 * `names` lists each name once, in the order in which the text first has it, since the reader
 * keeps them in a map by word. An empty string means that nothing reaches 0.5.
 */
const cases = [
  { text: '店是三个人合伙开的，石头垫了两万，花卷出了一万八，后来石头又垫了五千', names: '石头 花卷' },
  { text: '他捡起一块石头砸了我的车，花卷和豆浆撒了一地', names: '' },
  { text: '证人田野称，当天他和高兴一起去的工地，高兴可以作证', names: '田野 高兴' },
  { text: '田野里的玉米被压倒，收成没了，大家都不高兴', names: '' },
  { text: '同事应佳可以证明，工会主席文静也签了字', names: '应佳 文静' },
  { text: '双方应当签订书面合同。她从小文静，不爱说话', names: '' },
  { text: '房子是从言蹊翻译的老板手里租的，押金交给了他老婆南雁', names: '言蹊翻译 南雁' },
  { text: 'Lily早上到的，设计师Coco没来，方案是Kevin发的', names: 'Lily Coco Kevin' },
  { text: '把扫描件转成PDF，合并以后用邮件发给我', names: '' },
  { text: '用人单位应当自用工之日起一个月内与劳动者订立书面劳动合同', names: '' },
]

for (const { text, names } of cases) {
  test(text, () => {
    const found = readNames(text, 0.5).names.map(({ word }) => word)
    expect(found.join(' ')).toBe(names)
  })
}

test('what looks like a name without end is read in pieces', () => {
  // These are 3000 characters, and `Ab` is too short for `joinLetters`, which wants three letters.
  const { names } = readNames('Ab '.repeat(1000), 0.3)
  expect(Math.max(...names.map(({ word }) => word.length))).toBeLessThanOrEqual(100)
})

test('a long text is read in pieces, and a name where two of them meet like any other', () => {
  const sentence = '店是三个人合伙开的，石头垫了两万，花卷出了一万八。'
  // `readAgain` cuts at 2000: after 1990 signs 石头, at offset 10, begins the second piece, after
  // 1996 the cut falls behind 店是三个, and after 2004 the whole sentence is beyond it.
  const likelihoods = [0, 1990, 1996, 2004].map((start) => {
    const { names } = readNames(`${'。'.repeat(start)}${sentence}`, 0.3)
    return names.map(({ word, most }) => `${word} ${most.toFixed(3)}`).join(' ')
  })
  expect(new Set(likelihoods).size).toBe(1)
  // Without this, four empty results would pass as equal.
  expect(likelihoods[0]).toContain('石头')
})
