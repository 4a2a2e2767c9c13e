import { expect, test } from 'vitest'
import { extractLawCitations, resolveCitedLaw } from './lawCitations'

const texts: { text: string; numbers: number[]; why: string }[] = [
  {
    text: '《民法典》第十条第二款、第十二条和第15条',
    numbers: [10, 12, 15],
    why: 'clauses lead on to the next article',
  },
  { text: '《民法典》第十条以及第十条', numbers: [10, 10], why: 'a repeated number stays' },
  {
    text: '《刑法》第二百八十七条之一第一款、第二百八十七条',
    numbers: [287001, 287],
    why: 'an inserted article is another one',
  },
  { text: '《民法典》 第十条', numbers: [], why: 'the article must follow directly' },
  { text: '《法》第十条', numbers: [], why: 'one character is no title' },
  { text: `《${'法'.repeat(41)}》第十条`, numbers: [], why: 'too long for a title' },
  { text: '《民法\n典》第十条', numbers: [], why: 'a title has no line break' },
  { text: '《民法典》第零条、第三条', numbers: [3], why: 'what is no number is left out' },
]

for (const { text, numbers, why } of texts) {
  test(`citations in ${JSON.stringify(text.slice(0, 30))}: ${why}`, () => {
    expect(extractLawCitations(text).flatMap((citation) => citation.articleNumbers)).toEqual(numbers)
  })
}

const titles: { cited: string; stored: string[]; found?: string; why: string }[] = [
  { cited: '著作权法', stored: ['中华人民共和国著作权法'], found: '中华人民共和国著作权法', why: 'the short title' },
  {
    cited: '著作权法',
    stored: ['中华人民共和国著作权法', '著作权法'],
    found: '著作权法',
    why: 'as written comes first',
  },
  { cited: '保险法', stored: ['社会保险法'], why: 'titles are compared whole' },
  {
    cited: '关于适用〈保险法〉的解释',
    stored: ['最高人民法院关于适用《保险法》的解释'],
    found: '最高人民法院关于适用《保险法》的解释',
    why: 'inner marks are stored as outer ones',
  },
]

for (const { cited, stored, found, why } of titles) {
  test(`《${cited}》 among ${stored.join(', ')}: ${why}`, () => {
    expect(resolveCitedLaw(cited, (title) => stored.find((item) => item === title))).toBe(found)
  })
}
