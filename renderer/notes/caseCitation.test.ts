import { expect, test } from 'vitest'
import type { CaseCitation } from '../../shared/notes/notes'
import { editCaseCitation, formatCaseCitation, parseCaseCitationText } from './caseCitation'

test('reads what a lawyer pastes', () => {
  const pasted = `案例：甲公司诉乙公司买卖合同纠纷案
    （2023）演01民终123号
    演示市第一中级人民法院 2023年5月6日
    裁判要旨：逾期交货超过合理期限的，买受人可以解除合同。
    https://example.com/case/1
    #买卖合同 #解除`
  expect(parseCaseCitationText(pasted)).toEqual({
    title: '甲公司诉乙公司买卖合同纠纷案',
    caseNumber: '（2023）演01民终123号',
    court: '演示市第一中级人民法院',
    judgmentDate: '2023-5-6',
    source: '',
    url: 'https://example.com/case/1',
    relevance: '裁判要旨：逾期交货超过合理期限的，买受人可以解除合同。',
    summary: '裁判要旨：逾期交货超过合理期限的，买受人可以解除合同。',
    quote: '逾期交货超过合理期限的，买受人可以解除合同。',
    tags: ['买卖合同', '解除'],
  })
})

test('the court stands alone in a line that also labels it and holds number and date', () => {
  const text = '某案\n法院：演示市人民法院，（2020）演02民初7号，2020.1.2'
  expect(parseCaseCitationText(text)).toMatchObject({ court: '演示市人民法院', judgmentDate: '2020-1-2' })
})

test.each([
  '审理法院：演示市人民法院  案　　号：（2022）演01民初8号  裁判日期：2022-09-09',
  '【案号】（2022）演01民初8号 【裁判日期】2022.9.9 【审理法院】演示市人民法院',
])('the labels of a database belong to no court: %s', (particulars) => {
  const { court, caseNumber, judgmentDate } = parseCaseCitationText(`甲诉乙案\n${particulars}`)
  expect([court, caseNumber, judgmentDate.replaceAll('-0', '-')]).toEqual([
    '演示市人民法院',
    '（2022）演01民初8号',
    '2022-9-9',
  ])
})

test.each([
  ['阿里（中国）公司诉张某合同纠纷案（2019）浙01民终1号', '（2019）浙01民终1号'],
  ['甲诉乙案\n（2023）浙 0106 民初 1234 号', '（2023）浙0106民初1234号'],
  ['甲诉乙案\n住所地：演示（朝阳）区建国路1号', ''],
  ['甲申请执行案\n（2020）演01执1号之二', '（2020）演01执1号之二'],
])('the case number is found by its year: %s', (text, caseNumber) => {
  expect(parseCaseCitationText(text).caseNumber).toBe(caseNumber)
})

test('a court that the title only mentions has not decided the case', () => {
  const title = '最高人民法院指导案例24号：甲诉乙案'
  const judgment = '江苏省无锡市中级人民法院（2013）锡民终字第497号民事判决（2013年6月21日）'
  expect(parseCaseCitationText(`${title}\n${judgment}`).court).toBe('江苏省无锡市中级人民法院')
  expect(parseCaseCitationText(`${title}\n裁判要点：受害人没有过错。`).court).toBe('')
})

test.each([
  ['演示市中级人民法院（2019）演01民终28号判决认为，违约金以实际损失的30%为限', '演示市中级人民法院'],
  ['【裁判结果】演示金融法院于2021年4月2日作出（2020）演74民初100号判决，判令还款。', '演示金融法院'],
  ['张某于2020年入职，后诉至法院，请求支付工资', ''],
  ['原告遂向演示市演示区人民法院起诉，一审法院判决准予离婚', ''],
])('a holding that names its case stays, and no sentence about a court is one: %s', (line, court) => {
  expect(parseCaseCitationText(`甲诉乙案\n${line}`)).toMatchObject({ summary: line, court })
})

test.each([
  ['二〇二二年五月六日', '2022-05-06'],
  ['裁判日期：2022 年 5 月 6 日', '2022-5-6'],
  ['发布日期：2022-07-01', ''],
])('a case of %s has the date %s, not that of its contract', (line, judgmentDate) => {
  const holding = '裁判要旨：双方于2019年3月5日签订合同，（2022）演01民终9号判决认定其有效。'
  const head = '甲诉乙案\n审理法院：演示市中级人民法院民事判决书\n（2022）演01民终9号'
  expect(parseCaseCitationText(`${head}\n${holding}\n${line}`)).toMatchObject({
    court: '演示市中级人民法院',
    judgmentDate,
    quote: holding.slice(5),
  })
})

const citation: CaseCitation = {
  title: '甲诉乙案',
  caseNumber: '（2021）演01民终9号',
  court: '演示市中级人民法院',
  judgmentDate: '2021-03-04',
  source: '演示案例库',
  url: '',
  relevance: '说明催告的期限',
  summary: '第一段。\n\n第二段。',
  quote: '催告应当给出合理期限。',
  tags: ['解除'],
}

test('an untouched text changes nothing', () => {
  expect(editCaseCitation(citation, `${formatCaseCitation(citation)}\n`)).toBeNull()
})

test('an edit changes only what the user touched', () => {
  const text = formatCaseCitation(citation)
  expect(editCaseCitation(citation, text.replace('甲诉乙案', '甲诉丙案'))).toEqual({ ...citation, title: '甲诉丙案' })
  expect(editCaseCitation(citation, text.replace('第二段', '末段'))).toEqual({
    ...citation,
    summary: '第一段。\n末段。',
  })
  expect(editCaseCitation(citation, text.replace('说明', '讨论'))).toEqual({
    ...citation,
    relevance: '讨论催告的期限',
  })
})

test('values that no pattern knows stay in their fields, and no line is lost or repeated', () => {
  const guiding = {
    ...citation,
    title: '演示省高级人民法院公报案例',
    caseNumber: '指导案例24号',
    judgmentDate: '',
    url: '内网：案例/24',
    summary: '2021年3月4日开庭。',
  }
  const edit = (old: string, now: string) => editCaseCitation(guiding, formatCaseCitation(guiding).replace(old, now))
  expect(edit('公报', '参考')).toEqual({ ...guiding, title: '演示省高级人民法院参考案例' })
  expect(edit('开庭。', '开庭。\n同日宣判。')).toEqual({ ...guiding, summary: '2021年3月4日开庭。\n同日宣判。' })
  expect(edit('24号 ·', '25号 ·')).toEqual({ ...guiding, caseNumber: '指导案例25号' })
  expect(edit('中级人民法院', '中级人民法院 · 2021年3月9日')).toEqual({ ...guiding, judgmentDate: '2021-3-9' })
})

test('lines are not repeated, however often a pasted reference is edited', () => {
  let edited = parseCaseCitationText('甲诉乙案\n裁判要旨：应当先催告。\n仍不履行的，可以解除。')
  for (const title of ['一', '二', '三']) {
    edited = editCaseCitation(edited, formatCaseCitation(edited).replace(/^.*/, title)) ?? edited
  }
  expect(formatCaseCitation(edited)).toBe('三\n裁判要旨：应当先催告。\n仍不履行的，可以解除。')
})
