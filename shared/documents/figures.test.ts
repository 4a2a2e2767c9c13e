import { expect, test } from 'vitest'
import { findWording, writeNumeralsInFigures } from './figures'

const cases = [
  ['二〇二六年十二月十九日', '2026年12月19日'],
  ['二○二六年十月三十日', '2026年10月30日'],
  ['欠货款五万元', '欠货款50000元'],
  ['人民币壹佰贰拾万伍仟元整', '人民币1205000元整'],
  ['借了三万五', '借了35000'],
  ['两千三百元、一万零五十元', '2300元、10050元'],
  ['3万五千元', '3万5000元'],
  ['加班费3万五', '加班费3万5000'],
  ['百分之二十，千分之三点五', '20%，3.5‰'],
  ['十五日内，第三法庭', '15日内，第3法庭'],
  ['三方当事人万一一致同意', '三方当事人万一一致同意'],
  ['138 0013 8000', '138 0013 8000'],
]
test.each(cases)('%s is compared as %s', (text, figures) => {
  expect(writeNumeralsInFigures(text)).toBe(figures)
})

test.each([
  ['80000元', '判令被告支付货款八万元。', '八万元'],
  ['2026年12月19日', '于二〇二六年十二月十九日送达', '二〇二六年十二月十九日'],
  ['《民法典》第586条', '依据《民法典》第五百八十六条，', '《民法典》第五百八十六条'],
  ['6万', '6万', '6万'],
])('%s stands in %s as %s', (inFigures, text, wording) => {
  expect(findWording(inFigures, text)).toBe(wording)
})
