import { expect, test } from 'vitest'
import { answerStructureHint, followUpChips, hasThreeSections, routeQaQuestion } from './qaRouting'

const RULES = '最高人民法院关于适用《中华人民共和国公司法》若干问题的解释（二）'

const routes: [question: string, intent: string, lawTitle?: string, articleNumber?: number][] = [
  ['民法典第577条是什么', 'find_article', '民法典', 577],
  ['《劳动合同法》 第十九条', 'find_article', '劳动合同法', 19],
  [`《${RULES}》第三条怎么理解`, 'find_article', RULES, 3],
  ['刑法第一百三十三条之一', 'find_article', '刑法', 133001],
  ['民法典第一〇〇条', 'find_article', '民法典', 100],
  ['劳动合同法关于试用期的规定', 'find_article', '劳动合同法'],
  ['诉讼费按民事诉讼法怎么算', 'calculate'],
  ['申请仲裁的时效期间是多长', 'calculate'],
  ['多长时间内可以申请再审', 'calculate'],
  ['试用期最长可以约定多久', 'general'],
  ['有没有类似案例', 'find_cases'],
  ['什么是表见代理？', 'explain_concept'],
  ['合同与协议的区别', 'explain_concept'],
  ['按法律规定应该处理', 'general'],
  [' ', 'general'],
]
for (const [question, intent, lawTitle, articleNumber] of routes) {
  test(`「${question}」 is of the kind ${intent}`, () => {
    const ref = lawTitle && { lawTitle, ...(articleNumber && { articleNumber }) }
    expect(routeQaQuestion(question)).toEqual({ intent, ...(ref && { refs: [ref] }) })
  })
}

const CIVIL_RULES = '最高人民法院关于适用《中华人民共和国民事诉讼法》的解释'
const LEASE_RULES = '最高人民法院关于审理城镇房屋租赁合同纠纷案件具体应用法律若干问题的解释'
const named: [question: string, ...articles: string[]][] = [
  [`${CIVIL_RULES}第91条怎么理解`, `${CIVIL_RULES} 91`],
  [`${LEASE_RULES}第六条`, `${LEASE_RULES} 6`],
  ['按《劳动合同法》的规定第39条可以直接辞退吗', '劳动合同法 39'],
  ['刑法第二百六十六条和第二百二十四条有什么区别？', '刑法 266', '刑法 224'],
  ['民法典577、584、585三条是什么关系', '民法典 577', '民法典 584', '民法典 585'],
  ['民法典第五百八十五条至第五百八十七条怎么理解', '民法典 585', '民法典 586', '民法典 587'],
  ['民法典第1062-1063条，合同签于2024-05-01', '民法典 1062', '民法典 1063'],
  ['刑法133条之一和287之二怎么理解', '刑法 133001', '刑法 287002'],
  ['《公司法》第88条与《民法典》第五百七十七条', '公司法 88', '民法典 577'],
  ['民法典第585条能调合同第三条的违约金吗', '民法典 585'],
  ['按劳动合同法2008年的规定，38岁'],
  ['食品安全法10倍赔偿怎么主张', '食品安全法'],
  ['劳动合同法 2 倍工资和劳动法36小时的上限', '劳动合同法'],
  ['刑法14周岁、工伤保险条例10级伤残、公司法50人'],
]
for (const [question, ...articles] of named) {
  test(`「${question}」 names ${articles.join(', ') || 'no article'}`, () => {
    const { refs = [] } = routeQaQuestion(question)
    expect(refs.map(({ lawTitle, articleNumber = '' }) => `${lawTitle} ${articleNumber}`.trim())).toEqual(articles)
  })
}

test('what may be asked next fits the question, and an answer has its three parts', () => {
  const question = '什么是表见代理？'
  expect(followUpChips(routeQaQuestion(question), question)[0]).toBe('什么是表见代理的构成要件有哪些？')
  expect(hasThreeSections(answerStructureHint())).toBe(true)
  expect(hasThreeSections('**结论**：有效。\n法律依据:无')).toBe(false)
})
