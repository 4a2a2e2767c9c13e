import { expect, test } from 'vitest'
import { inferLawCategory } from './lawPreamble'
import { parseLawParagraphs } from './parseLaw'

const split = (text: string) => text.split('\n')
const numbers = (text: string) => parseLawParagraphs(split(text)).articles.map(({ articleNumber }) => articleNumber)

test('a statute with its decree, its table of contents and its chapters', () => {
  const law = parseLawParagraphs(
    split(`中华人民共和国主席令
第四十五号
中华人民共和国仓储法
（2020年5月28日第十三届全国人民代表大会第三次会议通过）
目　录
第一章　总则
第二章　仓单
附　则
第一章　总则
第一条　为了规范仓储，制定本法。
第二条　仓储人应当：
（一）验收；
（二）保管。
第二章　仓单
第二条之一　仓单可以转让。
附　则
第三条　本法自2021年1月1日起施行。`),
  )
  expect(law.titleGuess).toBe('中华人民共和国仓储法')
  expect(law.metadata).toEqual({
    promulgationDate: '2020-05-28',
    effectiveDate: '2021-01-01',
    issuingAuthority: '全国人民代表大会',
    officialId: '主席令第四十五号',
  })
  expect(law.sections.map(({ title, level }) => `${title} ${level}`)).toEqual([
    '第一章总则 1',
    '第二章仓单 1',
    '附则 1',
  ])
  expect(law.articles.map(({ articleNumber, displayNumber, path }) => [articleNumber, displayNumber, path])).toEqual([
    [1, '第一条', ['第一章总则']],
    [2, '第二条', ['第一章总则']],
    [2001, '第二条之一', ['第二章仓单']],
    [3, '第三条', ['附则']],
  ])
  expect(law.articles[1]?.text).toBe('仓储人应当：\n（一）验收；\n（二）保管。')
  expect(law.warnings).toEqual([])
})

test('volumes set chapters and sections deeper, and interpretations are divided by plain headings', () => {
  const levels = (text: string) =>
    parseLawParagraphs(split(text)).sections.map(({ level, path }) => [level, path.length])
  expect(levels('第一编 总则\n第一分编 通则\n第一章 一般\n第一节 甲\n第一条 文\n附则\n第二条 文')).toEqual([
    [1, 0],
    [2, 1],
    [3, 2],
    [4, 3],
    [1, 0],
  ])
  // As the library exports the civil code.
  const code = parseLawParagraphs(
    split('民法典\n总则\n第一章 一般\n第一条 甲\n物权编\n第一分编 通则\n第二章 物权\n第二条 乙'),
  )
  expect(code.articles.map(({ path, text }) => [...path, text])).toEqual([
    ['总则', '第一章一般', '甲'],
    ['物权编', '第一分编通则', '第二章物权', '乙'],
  ])
  const interpretation = parseLawParagraphs(
    split('关于保证的解释\n一、一般规定\n第一条 甲\n二、保证合同\n第二条 乙：\n一、丙；\n二、丁。'),
  )
  expect(interpretation.sections.map(({ title }) => title)).toEqual(['一、一般规定', '二、保证合同'])
  expect(interpretation.articles[1]?.text).toBe('乙：\n一、丙；\n二、丁。')
})

test('a line that begins with a citation is no article where numbers stand apart', () => {
  expect(numbers('第一条 依照本法\n第二条规定的，从其规定。\n第二条 文\n第三条 文')).toEqual([1, 2, 3])
})

test('a text without numbers becomes one article, without its title', () => {
  const reply = parseLawParagraphs(split('关于适用\n第三百一十三条的解释\n现就有关问题\n对该条解释如下。'))
  expect(reply.titleGuess).toBe('关于适用第三百一十三条的解释')
  expect(reply.articles).toMatchObject([{ displayNumber: '全文', text: '现就有关问题\n对该条解释如下。' }])
  expect(reply.warnings[0]?.message).toBe('未识别出「第X条」编号，已把全文收为一条')
  expect(parseLawParagraphs([' ']).warnings[0]?.message).toBe('未能从文档中读到任何正文')
})

test.each([
  { of: '一 二 二 三', says: '有 1 个条号出现了不止一次', refs: [2] },
  { of: '一 三 二', says: '有 1 处条文顺序与条号不一致', refs: [2] },
  { of: '一 二 五', says: '有 2 个条号未识别到', refs: [3, 4] },
  { of: '一 二万', says: undefined, refs: undefined },
])('articles $of', ({ of, says, refs }) => {
  const lines = of.split(' ').map((numeral) => `第${numeral}条 文`)
  const [warning, more] = parseLawParagraphs(lines).warnings
  expect(more).toBeUndefined()
  if (says) expect(warning?.message).toContain(says)
  // Whoever has a Word file already can't do that.
  expect(warning?.suggestion ?? '').not.toContain('Word')
  expect(parseLawParagraphs(lines, { isPdf: true }).warnings[0]?.suggestion ?? 'Word').toContain('Word')
  expect(warning?.articleRefs?.map(({ articleNumber }) => articleNumber)).toEqual(refs)
})

test('titles tell the level of validity', () => {
  const levels = {
    中华人民共和国监察法实施条例: '监察法规',
    '中华人民共和国刑法修正案（十一）': '修正案',
    '最高人民法院关于适用《中华人民共和国民法典》时间效力的若干规定（2020年修正）': '司法解释',
    中华人民共和国民法典: '法律',
    全国人民代表大会常务委员会关于修改公司法的决定: '法律',
    某某市道路交通管理条例: '',
  }
  for (const [title, level] of Object.entries(levels)) expect(inferLawCategory(title), title).toBe(level)
})

test('an annex stays with the last article, unless nothing but its name is there', () => {
  const lastText = (text: string) => parseLawParagraphs(split(`第一条 甲\n第二条 乙\n${text}`)).articles.at(-1)?.text
  expect(lastText('附件一\n附件二')).toBe('乙')
  expect(lastText('附件一\n税目税率表')).toBe('乙\n附件一\n税目税率表')
})

test.each([
  ['中华人民共和国主席令\n第十五号\n中华人民共和国公司法\n（2023年修订）', '中华人民共和国公司法'],
  [
    '国务院令\n第764号\n最高人民法院关于适用《中华人民共和国民法\n典》继承编的解释（一）\n法释〔2020〕23号',
    '最高人民法院关于适用《中华人民共和国民法典》继承编的解释（一）',
  ],
  ['中华人民共和国人民法\n院组织法', '中华人民共和国人民法院组织法'],
  ['中国人大网\n中华人民共和国仲裁法(2025修订)', '中华人民共和国仲裁法(2025修订)'],
])('the title of %j is %s', (heading, title) => {
  expect(parseLawParagraphs(split(`${heading}\n第一条 甲\n第二条 乙`)).titleGuess).toBe(title)
})

test('what pages leave in a copied text is no part of the law', () => {
  const page = (number: number) => `中国人大网 www.npc.gov.cn\n— ${number} —`
  const text = `第一条 劳动者应当\n${page(1)}\n依法申请。\n第二条 乙\n（一）一；\n2/9\n（二）二。\n来源：中国人大网\n责任编辑：李某`
  expect(parseLawParagraphs(split(text)).articles.map((article) => article.text)).toEqual([
    '劳动者应当依法申请。',
    '乙\n（一）一；\n（二）二。',
  ])
  const table = '第一条 税率如下。\n附表\n1\n煤\n2\n石油'
  expect(parseLawParagraphs(split(table)).articles[0]?.text).toBe('税率如下。\n附表\n1\n煤\n2\n石油')
})

test.each([
  {
    why: 'a Word file parts figures and signs',
    head: '（2025 年 9 月 12 日通过）',
    end: '自 2025 年 12 月 1 日起施行。',
    dates: ['2025-09-12', '2025-12-01'],
  },
  {
    why: 'the day of an amendment stands below the title, that of the first text at the end',
    head: '（2003年12月4日通过；根据2022年2月15日通过的《关于修改〈甲解释〉的决定》修正，该修正自2022年5月1日起施行）',
    end: '自2004年5月1日起施行。',
    dates: ['2022-02-15', '2022-05-01'],
  },
  {
    why: 'what is repealed or applied has days of its own',
    head: '已经2023年9月12日会议通过，自2024年1月1日起施行。2004年2月4日公布的《乙办法》同时废止。\n为适用2022年12月29日修订的《丙法》',
    end: '自2024年1月1日起施行。自2004年4月1日起施行的《乙办法》同时废止。',
    dates: ['2023-09-12', '2024-01-01'],
  },
  {
    why: 'the PDF of another Kestrane has no blanks beside the figures',
    head: '法律 · 全国人民代表大会常务委员会 · 2018-10-26公布 · 自2019-01-01起施行',
    end: '自公布之日起施行。',
    dates: ['2018-10-26', '2019-01-01'],
  },
  {
    why: 'a database of laws begins with them',
    head: '制定机关: 国家市场监督管理总局\n公布日期: 2024.03.18\n施行日期: 2024.05.01\n时效性: 现行有效',
    end: '自公布之日起施行。',
    dates: ['2024-03-18', '2024-05-01'],
  },
  {
    why: 'a decree promulgates later what a meeting has passed',
    head: '国务院令\n《甲条例》已经2024年8月30日国务院第40次常务会议通过，现予公布，自公布之日起施行。\n总理 李某\n2024年9月24日\n甲条例',
    end: '自公布之日起施行。',
    dates: ['2024-09-24', '2024-09-24'],
  },
])('the dates of a text: $why', ({ head, end, dates }) => {
  const { metadata } = parseLawParagraphs(split(`甲解释\n${head}\n第一条 甲。\n第二条 本解释${end}`))
  expect([metadata.promulgationDate, metadata.effectiveDate]).toEqual(dates)
})

test('a text that was copied from printed pages has its paragraphs, not their lines', () => {
  const { articles } = parseLawParagraphs(
    split(`示例市出租房屋管理办法
第一条：为了加强出租房屋管理，保护租赁当事人的合法
权益，根据《中华人民共和国民法典》等法律、法规，结
合本市实际，制定本办法。
第二条：出租人应当遵守下列规定：
（一）不得向没有合法有效身份证明的人出租房屋；
（二）定期检查房屋的使用安全，发现隐患的，及时予
以消除。
出租人委托他人代为管理的，应当将受托人的姓名、住
址报告公安派出所。`),
  )
  expect(articles.map(({ text }) => text)).toEqual([
    '为了加强出租房屋管理，保护租赁当事人的合法权益，根据《中华人民共和国民法典》等法律、法规，结合本市实际，制定本办法。',
    [
      '出租人应当遵守下列规定：',
      '（一）不得向没有合法有效身份证明的人出租房屋；',
      '（二）定期检查房屋的使用安全，发现隐患的，及时予以消除。',
      '出租人委托他人代为管理的，应当将受托人的姓名、住址报告公安派出所。',
    ].join('\n'),
  ])
})
