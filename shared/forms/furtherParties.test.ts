import { expect, test } from 'vitest'
import { joinParties } from './furtherParties'

test('a guardian stays with his party, whichever paper told of him', () => {
  const [told, plain] = ['陆晓晨（法定代理人：陆建平，系其父），男', '陆晓晨，汉族；何玉珍']
  const both = '陆晓晨（法定代理人：陆建平，系其父），男，汉族；何玉珍'
  expect([joinParties(told, plain), joinParties(plain, told)]).toEqual([both, both])
})

test('a later paper adds what it tells of a further party, and takes nothing away', () => {
  const earlier = '李四，男，汉族，住所地杭州市1号；青屿建材有限公司，法定代表人（主要负责人）周蕾，执行董事'
  expect(joinParties(earlier, '李四，住所地宁波市2号，联系电话13900139000；青屿建材有限公司；王五')).toBe(
    '李四，男，汉族，住所地宁波市2号，联系电话13900139000；青屿建材有限公司，法定代表人（主要负责人）周蕾，执行董事；王五',
  )
})
