// A PDF holds characters at places. What a lawyer sees as paragraphs must come out as paragraphs: a phone number glued to
// the date below it is found by no rule, and leaves the machine in clear.

import { createCanvas } from '@napi-rs/canvas'
import { expect, test } from 'vitest'
import { readPdfText } from './pdfText'
import { makeTextPdf, type PlacedLine } from './testDocuments'

/** 30 characters, as wide as the text of the page. */
const fullLine = (begin: string) => begin.padEnd(30, '甲乙双方应当依法履行本合同的约定')
const place = (lines: string[], top = 780): PlacedLine[] => lines.map((text, index) => [80, top - 20 * index, text])

function read(...pages: PlacedLine[][]): Promise<string[] | null> {
  return readPdfText(makeTextPdf(pages))
}

const texts = [
  {
    why: 'a line that ends early ends its paragraph, a full one goes on',
    lines: ['电话：13800138000', '2024年3月1日', fullLine('本合同'), '终止'],
    paragraphs: ['电话：13800138000', '2024年3月1日', `${fullLine('本合同')}终止`],
  },
  {
    why: 'a line ends early where the sum behind it needs more room',
    lines: [fullLine('本合同'), fullLine('总价人民币').slice(0, 27), '（¥2,100,000.00）；'],
    paragraphs: [`${fullLine('本合同')}${fullLine('总价人民币').slice(0, 27)}（¥2,100,000.00）；`],
  },
  {
    why: 'an article and a heading begin a paragraph behind a full line',
    lines: [fullLine('第一条'), '第二条甲', fullLine('丙'), '第三章违约'],
    paragraphs: [fullLine('第一条'), '第二条甲', fullLine('丙'), '第三章违约'],
  },
  {
    why: 'where numbers are followed by a blank, one without it is a reference',
    lines: [fullLine('第一条 依照'), '第九条的约定', fullLine('乙'), '第二条之一 丙', fullLine('丁'), '第二章 价款'],
    paragraphs: [
      `${fullLine('第一条 依照')}第九条的约定`,
      fullLine('乙'),
      '第二条之一 丙',
      fullLine('丁'),
      '第二章 价款',
    ],
  },
  {
    why: 'in a judgment, which has no articles, a line may begin with a reference to one',
    lines: [fullLine('依照《民事诉讼法》'), '第六十七条的规定，判决如下'],
    paragraphs: [`${fullLine('依照《民事诉讼法》')}第六十七条的规定，判决如下`],
  },
  {
    why: 'the longest line of a short text need not be a full one',
    lines: ['出租方：苏文清', '身份证号：330106197502183317', '2024年11月30日', '联系电话：13958014477'],
    paragraphs: ['出租方：苏文清', '身份证号：330106197502183317', '2024年11月30日', '联系电话：13958014477'],
  },
  {
    why: 'two numbers below each other are never one, and the last of them is no page number',
    lines: [`${fullLine('账号').slice(0, 20)}6217001540`, '2024年', '13958014477'],
    paragraphs: [`${fullLine('账号').slice(0, 20)}6217001540`, '2024年', '13958014477'],
  },
  {
    why: 'a bracket that recognition takes for another is a round one again, those of a title stay',
    lines: [
      '甲方（出租方〉：李四，乙方〈承租方 ): 张三',
      '依照《关于适用〈民法典〉的解释》与【附件】，（2024〉京0105号',
    ],
    paragraphs: [
      '甲方（出租方）：李四，乙方（承租方）: 张三',
      '依照《关于适用〈民法典〉的解释》与【附件】，（2024）京0105号',
    ],
  },
  {
    why: 'an interval keeps its brackets, and so does a title that is broken in the middle of a page',
    lines: ['标的额在[0,100)万元的', '印发《〈民法典〉合同编', '业务指引》的通知', fullLine('')],
    paragraphs: ['标的额在[0,100)万元的', '印发《〈民法典〉合同编业务指引》的通知', fullLine('')],
  },
  {
    why: 'a number that had no room behind its label belongs to it, the first point of a list doesn’t',
    lines: [
      `${fullLine('被告').slice(0, 22)}身份证号：`,
      '330106197911042328。',
      `${fullLine('').slice(0, 25)}请求如下：`,
      '1. 付款',
    ],
    paragraphs: [
      `${fullLine('被告').slice(0, 22)}身份证号：330106197911042328。`,
      `${fullLine('').slice(0, 25)}请求如下：`,
      '1. 付款',
    ],
  },
  {
    why: 'the number of an account may be broken, and two words are never one',
    lines: [`${fullLine('账号').slice(0, 20)} 6217 0015`, `4001`, `${fullLine('一').slice(0, 28)}of`, 'the Seller'],
    paragraphs: [`${fullLine('账号').slice(0, 20)}6217 0015 4001`, `${fullLine('一').slice(0, 28)}of the Seller`],
  },
  {
    why: 'an English contract keeps the blanks between its words and numbers, in capitals too',
    lines: [
      'NOT LIABLE AT ALL OR UNDER THE',
      'AGREEMENT ENTERED ON MARCH 12,',
      '2025 FOR MORE THAN A TERM OF 3',
      'YEARS AND A TOTAL PRICE OF USD',
      '250,000 per contract or twelve-',
      'month period',
    ],
    paragraphs: [
      'NOT LIABLE AT ALL OR UNDER THE AGREEMENT ENTERED ON MARCH 12, 2025 FOR MORE THAN A TERM OF 3 YEARS AND A TOTAL PRICE OF USD 250,000 per contract or twelve-month period',
    ],
  },
  {
    why: 'words of other languages stay apart too',
    lines: ['Покупатель оплатит товар в дни', 'поставки', '', 'La société est immatriculée à', 'Électricité.'],
    paragraphs: ['Покупатель оплатит товар в дни поставки', 'La société est immatriculée à Électricité.'],
  },
  {
    why: 'look-alikes that browsers print become the characters that one types',
    lines: [fullLine('⼀⼈⺠⾝户⼾长⻓㬵'), '\u2329\u2015\u232a', '双方签字盖章后生效'],
    paragraphs: [`${fullLine('一人民身户户长长胶')}〈—〉`, '双方签字盖章后生效'],
  },
  {
    why: 'ticks and bullets of symbol fonts are those that one types',
    lines: [fullLine('\uf0fe仲裁\uf0a8诉讼，'), '\uf0d8 另有约定', '\uf06c 附件'],
    paragraphs: [fullLine('☑仲裁□诉讼，'), '• 另有约定', '• 附件'],
  },
  {
    why: 'the blanks of a searchable scan go, those between numbers stay',
    lines: ['甲 方 ： 北京 青 禾 科技 有 限 公司。', '第 二 条 租 金 每 月 12000 元 。', '电 话 138 0013 ， 王 秀 兰'],
    paragraphs: ['甲方：北京青禾科技有限公司。', '第二条租金每月12000元。', '电话138 0013，王秀兰'],
  },
]

test.each(texts)('$why', async ({ lines, paragraphs }) => {
  expect(await read(place(lines))).toEqual(paragraphs)
})

test('an indented paragraph goes on where a sentence closes at the right edge, and the next one is indented again', async () => {
  const full = `${fullLine('股东应当缴足出资。章程另有规定').slice(0, 29)}。`
  const page: PlacedLine[] = [
    [104, 780, full.slice(2)],
    [80, 760, full],
    [80, 740, full],
    [104, 720, full.slice(2)],
    [80, 700, '完'],
  ]
  expect(await read(page)).toEqual([`${full.slice(2)}${full}${full}`, `${full.slice(2)}完`])
})

test('each column of a page has its own edge, and a paragraph goes on at the top of the next', async () => {
  const column = (left: number, numeral: string): PlacedLine[] =>
    Array.from({ length: 12 }, (_, index) => [
      left + (index % 3 ? 0 : 24),
      780 - 20 * index,
      numeral.repeat(index % 3 ? 18 : 16),
    ])
  const paragraph = (numeral: string) => numeral.repeat(52)
  const page = [...column(60, '左'), [60, 540, '下'.repeat(18)], [320, 780, '上'], ...column(320, '右').map(down)]
  expect(await read(page as PlacedLine[])).toEqual([
    ...Array(3).fill(paragraph('左')),
    `${paragraph('左')}${'下'.repeat(18)}上`,
    ...Array(4).fill(paragraph('右')),
  ])
  function down([x, y, text]: PlacedLine): PlacedLine {
    return [x, y - 20, text]
  }
})

test('a paragraph goes on at the top of a short last page, and a title that is broken there keeps its brackets', async () => {
  const broken = `${fullLine('').slice(0, 22)}《关于适用〈民法`
  const page = place([...Array(12).fill(fullLine('')), broken])
  expect(await read(page, place(['典〉的解释》。', '双方签字。']))).toEqual([
    `${fullLine('').repeat(12)}${broken}典〉的解释》。`,
    '双方签字。',
  ])
})

test('the rows of a table stay apart, and a tick stands before its word though it was drawn later', async () => {
  const row = (y: number, ...cells: string[]) => cells.map((cell, index): PlacedLine => [80 + 120 * index, y, cell])
  const page = [...row(780, '电机', '43200', '合计四万三千'), ...row(760, '2', '5150', '合计一万零三百')]
  expect(
    await read([...page, ...place([fullLine('')], 700), [92, 680, '一审'], [80, 680, '☑'], [120, 680, '□二审']]),
  ).toEqual(['电机 43200 合计四万三千', '2 5150 合计一万零三百', `${fullLine('')}☑一审 □二审`])
})

test('the cell at the end of a row keeps its lines together, two people’s signatures do not', async () => {
  const row = (y: number, number: string, ...cell: string[]): PlacedLine[] => [
    [80, y, number],
    ...cell.map((line, index): PlacedLine => [200, y - 15 * index, line]),
  ]
  const table = [
    ...row(780, '1', '王海涛，其身份证号码为', '11010519880', '1011236，住海淀', '区苏州街'),
    ...row(700, '2', '恒砺精密机械制造有限公', '司营业执照一份'),
  ]
  const signatures = [
    ...row(640, '甲方', '苏文清', '13958014477', '2024年'),
    ...row(580, '乙方', '邹继平', '15867120093', '2024年'),
  ]
  expect(
    await read([...table, ...signatures.map(([x, y, text]): PlacedLine => [x + (x > 80 ? 40 : 0), y, text])]),
  ).toEqual([
    '1 王海涛，其身份证号码为110105198801011236，住海淀区苏州街',
    '2 恒砺精密机械制造有限公司营业执照一份',
    '甲方 苏文清',
    '13958014477',
    '2024年',
    '乙方 邹继平',
    '15867120093',
    '2024年',
  ])
})

test('English words that are broken in a cell stay apart, and the parts of a code or address together', async () => {
  const column = (x: number, y: number, ...lines: string[]) =>
    lines.map((line, index): PlacedLine => [x, y - 15 * index, line])
  const page = [
    ...column(
      80,
      780,
      'between Acme Trading',
      'Company Ltd. of March',
      '2025 and thus Party A',
      'to pay the firm Haida',
      '公司',
    ),
    ...column(350, 780, 'https://evidence.cn/', 'case; no. KS2025A04', '17B, by wxid_8f3kdm2', 'jfa'),
  ]
  expect(await read(page)).toEqual([
    'between Acme Trading Company Ltd. of March 2025 and thus Party A to pay the firm Haida公司 https://evidence.cn/case; no. KS2025A0417B, by wxid_8f3kdm2jfa',
  ])
})

test('air around a number is no blank, and a word that lies askew no line of its own', async () => {
  const page: PlacedLine[] = [
    [80, 780, '签订于'],
    [119, 780, '2024'],
    [170, 780, '年。'],
    ...place(['2.1 甲方', '3 价款', '12 月', fullLine('')], 760),
    [80, 600, '王'],
    [94, 602, '秀兰'],
    [120, 599, '签字'],
  ]
  expect(await read(page)).toEqual(['签订于2024年。', '2.1 甲方', '3 价款', '12月', fullLine(''), '王 秀兰 签字'])
})

test('what is drawn twice to look bold is read once, words and single characters', async () => {
  const byCharacter = [...'合计5500.00元'].flatMap((character, index): PlacedLine[] => [
    [80 + 12 * index, 780, character],
    [80.4 + 12 * index, 780, character],
  ])
  const page: PlacedLine[] = [
    ...byCharacter,
    [80, 760, '实付：5000.00'],
    [116.4, 760, '5000.00元整'],
    [80, 740, '（原名（甲）'],
    [146, 740, '）'],
    [80, 720, '青屿银行临江支行'],
    [140, 720, '行政罚款'],
    [80, 700, fullLine('')],
  ]
  expect(await read(page)).toEqual([
    '合计5500.00元',
    '实付：5000.00元整',
    '（原名（甲））',
    '青屿银行临江支行行政罚款',
    fullLine(''),
  ])
})

test('columns stay apart, their rows too, and a labelled line begins anew behind another', async () => {
  const page: PlacedLine[] = [
    [80, 780, '第1期'],
    [200, 780, '2025年2月28日前'],
    [400, 780, '120480元整'],
    [80, 760, '合计'],
    [400, 760, '520480元整'],
    [80, 740, `甲方：${fullLine('').slice(3)}`],
    [80, 720, '法定代表人：周凯'],
  ]
  expect(await read(page)).toEqual([
    '第1期 2025年2月28日前 120480元整',
    '合计 520480元整',
    `甲方：${fullLine('').slice(3)}`,
    '法定代表人：周凯',
  ])
})

test('page numbers and running headers are no text, sums and single lines are', async () => {
  const pages = [1, 2, 3].map((number) => [
    ...place(['青禾律师事务所', `编号${number}`], 820),
    ...place([fullLine(`正文${'一二三'.charAt(number - 1)}`), '58000', '合计'], 700),
    ...place([`第${number}页`, `— ${number} —`], 60),
  ])
  expect(await read(...pages)).toEqual(
    [...'一二三'].flatMap((numeral) => [`${fullLine(`正文${numeral}`)}58000`, '合计']),
  )
  // Of two pages a copy stays at either end, where it parts no sentence.
  expect(await read(...pages.slice(0, 2))).toEqual([
    '青禾律师事务所',
    '编号1',
    `${fullLine('正文一')}58000`,
    '合计',
    `${fullLine('正文二')}58000`,
    '合计',
    '第2页',
  ])
})

test('whose account a statement lists stands once above its pages, and each account has its own', async () => {
  const [account, other] = ['62220210011', '62170015400']
  const pages = [account, account, account, other].map((number, index) =>
    place([`户名：周海棠 账号：${number}`, fullLine(`摘要${'一二三四'.charAt(index)}`), '消费', '转账', '工资']),
  )
  expect((await read(place(['证据三']), ...pages))?.filter((line) => line.includes('账号'))).toEqual([
    '户名：周海棠 账号：62220210011',
    '户名：周海棠 账号：62170015400',
  ])
})

test('digits below a text are a sum, those that stand apart or count the pages are a page’s number', async () => {
  const text = ['甲'.repeat(20), '乙'.repeat(20), '合计（万元）：']
  const sum = place([...text, '3500'])
  expect(await read(sum)).toEqual([...text, '3500'])
  expect(await read([...sum, [300, 60, '7']])).toEqual([...text, '3500'])
  expect(await read(place([...text, '1']), place(['丙'.repeat(20), '2']))).toEqual([...text, '丙'.repeat(20)])
})

test('the rows and sums of a list are no running headers, though they differ only in their numbers', async () => {
  const rows = (page: number) => [
    ...[2 * page - 1, 2 * page].map((number) => `${number}. 2024年${number}月5日还款，凭证${number}号`),
    `本页小计：${page}000.00`,
  ]
  const pages = [1, 2, 3].map((page) => place([`卷宗第${30 + page}页 合同第${page}页`, ...rows(page)]))
  expect(await read(...pages)).toEqual([1, 2, 3].flatMap(rows))
})

test('the raised mark of a footnote is no part of the sum before it, and the note parts no sentence', async () => {
  const first: PlacedLine[] = [
    ...place(Array(12).fill(fullLine(''))),
    [80, 540, '价款为350000'],
    [188, 545, '1', 10],
    [195, 540, '元，房屋面积为89'],
    [303, 545, '2', 7],
    [310, 540, '租期自交付之日起算二年'],
    [80, 60, '1 不含税费，但不超过实际损失的30%。', 9],
  ]
  expect(await read(first, place(['终止。']))).toEqual([
    `${fullLine('').repeat(12)}价款为350000元，房屋面积为89²租期自交付之日起算二年终止。`,
    '1 不含税费，但不超过实际损失的30%。',
  ])
})

test('what was typed and ticked in the fields of a form stands beside their labels', async () => {
  const field = (rest: string, ...rect: number[]) =>
    `<</Type/Annot/Subtype/Widget/T(a${rect.join('')})/DA(/F 10 Tf)/Rect[${rect.join(' ')}]${rest}>>`
  const written = (text: string) => `/FT/Tx/V<feff${Buffer.from(text, 'utf16le').swap16().toString('hex')}>`
  const box = (state: string) => `/FT/Btn/V/${state}/AS/${state}/AP<</N<</Yes 6 0 R/Off 6 0 R>>>>`
  const annotations = [
    field(written('徐光明'), 120, 776, 240, 794),
    field(written('73,200元'), 300, 776, 400, 794),
    field(box('Yes'), 80, 756, 90, 766),
    field(box('Off'), 180, 756, 190, 766),
  ]
  const page: PlacedLine[] = [
    [80, 780, '姓名：'],
    [250, 780, '金额：'],
    [92, 757, '工资'],
    [192, 757, '加班费'],
    ...place([fullLine('')], 700),
  ]
  expect(await readPdfText(makeTextPdf([page], annotations.join('')))).toEqual([
    '姓名：徐光明 金额：73,200元',
    '☑工资 □加班费',
    fullLine(''),
  ])
})

test('a row whose cells have several lines is one line, with its account number whole', async () => {
  const row = (y: number, date: string): PlacedLine[] => [
    [40, y, date],
    [120, y + 8, '国网江苏电力有限公司'],
    [120, y - 8, '供电分公司'],
    [260, y + 8, '32050166893600'],
    [260, y - 8, '000712'],
    [450, y, '6693.37'],
  ]
  const names: PlacedLine[] = [
    [40, 640, '证人'],
    [120, 648, '张三丰'],
    [120, 632, '李四光'],
    [170, 640, '到庭'],
  ]
  expect(await read([...row(780, '1月10日'), ...row(730, '1月12日'), ...row(680, '1月26日'), ...names])).toEqual([
    ...['1月10日', '1月12日', '1月26日'].map(
      (date) => `${date} 国网江苏电力有限公司供电分公司 32050166893600000712 6693.37`,
    ),
    '证人 张三丰 李四光 到庭',
  ])
})

test('the text beside a row’s number is one, also where the cells stand at their tops', async () => {
  const page: PlacedLine[] = [
    [40, 780, '一'],
    [90, 780, '签订之日起5个工'],
    [90, 764, '作日内'],
    [200, 780, '1,050,000.00'],
    [360, 780, '提供股东会决议'],
    ...place([fullLine('')], 700),
  ]
  expect(await read(page)).toEqual(['一 签订之日起5个工作日内 1,050,000.00 提供股东会决议', fullLine('')])
})

test('what is broken in a centred cell is whole, in the last one too, and two names stay two', async () => {
  const row = (y: number, name: [string, string]): PlacedLine[] => [
    [40, y, '3月1日'],
    ...name.map((line, index): PlacedLine => [170 - 6 * line.length, y + 8 - 16 * index, line]),
    [300, y, '已付'],
  ]
  const page: PlacedLine[] = [
    ...row(780, ['宁波朗川机电设', '备有限公司']),
    ...row(730, ['杭州云麓软件技', '术公司']),
    ...row(680, ['温岭市海桐水产', '公司']),
    ...row(630, ['沈国梁', '（已离职）']),
    [40, 580, '合计'],
    [128, 580, '二〇二四年十二'],
    [158, 564, '月底'],
    ...place([fullLine('')], 500),
  ]
  expect(await read(page)).toEqual([
    '3月1日 宁波朗川机电设备有限公司 已付',
    '3月1日 杭州云麓软件技术公司 已付',
    '3月1日 温岭市海桐水产公司 已付',
    '3月1日',
    '沈国梁',
    '（已离职）',
    '已付',
    '合计 二〇二四年十二月底',
    fullLine(''),
  ])
})

test('a number that is broken in a cell is whole though the lines stand far apart', async () => {
  const page: PlacedLine[] = [
    [40, 780, '（2023）浙'],
    [40, 750, '0206执2210号'],
    [170, 780, '标的46,200'],
    [170, 750, '元'],
    [290, 765, '执行完毕'],
    ...place([fullLine('')], 700),
  ]
  expect(await read(page)).toEqual(['（2023）浙0206执2210号 标的46,200元 执行完毕', fullLine('')])
})

test('what is broken in a cell is whole, though the text before it fills its own', async () => {
  const page: PlacedLine[] = [
    [40, 780, '统一信用代码'],
    [120, 780, '91330200MA2A'],
    [120, 764, 'XXK07T'],
    [276, 780, '货款及税费余额'],
    [368, 780, '55,000.3'],
    [368, 764, '5'],
    ...place([fullLine('')], 700),
  ]
  expect(await read(page)).toEqual(['统一信用代码91330200MA2AXXK07T 货款及税费余额55,000.35', fullLine('')])
})

test('a heading at the margin is one behind an indented paragraph that has filled its last line', async () => {
  const page: PlacedLine[] = [
    [104, 780, fullLine('被告：李四，').slice(2)],
    [80, 760, `${fullLine('').slice(1)}。`],
    [80, 740, '诉讼请求：'],
    [104, 720, fullLine('一、').slice(2)],
    [80, 700, '还款。'],
  ]
  expect((await read(page))?.slice(1)).toEqual(['诉讼请求：', `${fullLine('一、').slice(2)}还款。`])
})

test('a sentence goes on though something is to be filled in, the columns of a table don’t', async () => {
  const page: PlacedLine[] = [
    ...place([`${fullLine('').slice(1)}。`], 800),
    [80, 780, '本车位位于'],
    [200, 780, '小区地下二层，使用期限自签订日起满三十年'],
    [80, 760, '止，每月'],
    [176, 760, '元，由乙方承担，交付之前的费用由甲方全部结清'],
    [80, 740, '并办理变更登记。'],
    [80, 700, '送货，验收'],
    [200, 700, '甲方收到货物后三日内验收，逾期视为合格的'],
    [80, 680, '开票，付款'],
    [200, 680, '乙方开票'],
  ]
  expect((await read(page))?.slice(1)).toEqual([
    '本车位位于 小区地下二层，使用期限自签订日起满三十年止，每月 元，由乙方承担，交付之前的费用由甲方全部结清并办理变更登记。',
    '送货，验收 甲方收到货物后三日内验收，逾期视为合格的',
    '开票，付款 乙方开票',
  ])
})

test('the names and words of a list stay apart, though hardly anything else stands on its page', async () => {
  const row = (y: number, ...texts: string[]) => texts.map((text, index): PlacedLine => [80 + 90 * index, y, text])
  const page = [
    ...row(780, '贺志强', '汉族', '一组', '同意'),
    ...row(760, '易大春', '苗族', '二组', '反对'),
    ...row(740, '向秀英', '汉族', '三组', '弃权'),
    ...row(720, '彭小满', '苗族', '四组', '同意'),
  ]
  expect((await read(page))?.slice(0, 2)).toEqual(['贺志强 汉族 一组 同意', '易大春 苗族 二组 反对'])
})

test('without titles a row of numbers has columns, and the blanks of a form have none', async () => {
  const cells = (y: number, ...texts: string[]) =>
    texts.flatMap((text, index): PlacedLine[] => (text ? [[80 + 90 * index, y, text]] : []))
  const page = [
    ...place([fullLine('')], 800),
    ...cells(780, '营业收入', '1280', '1466', '990'),
    ...cells(760, '净利润', '', '35', '12'),
    ...place([fullLine('')], 720),
    ...cells(700, '交付日：', '2026', '3', '月底'),
    ...cells(680, '退租日：', '次年', '三', '月底'),
    ...cells(660, '租期：', '', '12', '个月'),
  ]
  expect(await readPdfText(makeTextPdf([page]), true)).toEqual([
    fullLine(''),
    '营业收入 1280 1466 990',
    '净利润 — 35 12',
    fullLine(''),
    '交付日： 2026 3 月底',
    '退租日： 次年 三 月底',
    '租期： 12 个月',
  ])
})

test('a time of day and a number in brackets are whole, wherever their cell broke them', async () => {
  const page: PlacedLine[] = [
    ...place([fullLine('')], 800),
    [80, 770, '2026-01-09 12:3'],
    [80, 754, '3:08'],
    [290, 770, '中国银行(433'],
    [290, 754, '7)'],
    [420, 770, '156.80'],
    ...place([fullLine('')], 700),
  ]
  expect((await read(page))?.[1]).toBe('2026-01-09 12:33:08 中国银行(4337) 156.80')
})

test('what is broken in a cell is whole though the one beside it is empty', async () => {
  const rows: PlacedLine[] = [
    [80, 780, '一'],
    [110, 780, '2026年5'],
    [110, 764, '月1日'],
    [300, 780, '620'],
    [80, 740, '二'],
    [110, 740, '全天'],
    [200, 740, '3'],
    [300, 740, '116'],
  ]
  const page = [...place([fullLine('')], 800), ...rows, ...place([fullLine('')], 700)]
  expect(await read(page)).toEqual([fullLine(''), '一 2026年5月1日 620', '二 全天 3 116', fullLine('')])
})

test('an empty cell before a number is marked, below titles that stand once above all pages', async () => {
  const row = (y: number, ...cells: string[]) =>
    cells.flatMap((text, index): PlacedLine[] => (text ? [[80 + 80 * index, y, text]] : []))
  const page = (month: string) => [
    ...row(780, '期次', '应还', '已还', '免除', '欠付', '经手'),
    ...row(760, `${month}初`, '5000', '5000', '', '', '王姐'),
    ...row(740, `${month}末`, '5000', '', '', '5000', '王姐'),
  ]
  const rows = (month: string) => [`${month}初 5000 5000 王姐`, `${month}末 5000 — — 5000 王姐`]
  const months = ['三月', '四月', '五月']
  const pages = makeTextPdf([...months.map(page), place([fullLine('')])])
  expect(await readPdfText(pages, true)).toEqual([
    '期次 应还 已还 免除 欠付 经手',
    ...months.flatMap(rows),
    fullLine(''),
  ])
  expect((await readPdfText(pages))?.[2]).toBe('三月末 5000 5000 王姐')
})

test('a bracket that is broken behind a colon, or before a label, parts no row of a list of evidence', async () => {
  const page: PlacedLine[] = [
    [40, 764, '4'],
    [80, 780, '聊天记录截图（原始载'],
    [80, 764, '体：手机，微信号：'],
    [80, 748, 'haitang1）'],
    [220, 764, '复制件'],
    [280, 764, '16-28'],
    ...place([fullLine('')], 700),
  ]
  expect(await read(page)).toEqual(['4 聊天记录截图（原始载体：手机，微信号：haitang1） 复制件 16-28', fullLine('')])
})

test('a line that is spread over the width of its cell has no blanks', async () => {
  const page: PlacedLine[] = [
    [40, 772, '第一期'],
    [120, 788, '2025年3月1日前应付清'],
    [120, 772, '货 款 叁 拾 万 元 整'],
    [120, 756, 'USD41000另付'],
    [300, 772, '乙方付至甲方账户'],
    ...place([fullLine('')], 700),
  ]
  expect(await read(page)).toEqual([
    '第一期 2025年3月1日前应付清货款叁拾万元整USD41000另付 乙方付至甲方账户',
    fullLine(''),
  ])
})

test('a hanging point goes on below its text, and a signature has a line for each of its parts', async () => {
  const page: PlacedLine[] = [
    ...place([...Array(12).fill(fullLine('')), '如下：']),
    [80, 500, '（1）'],
    [116, 500, fullLine('').slice(3)],
    [116, 480, '附件；'],
    [380, 440, '律师：沈若岚'],
    [368, 420, '二〇二四年四月'],
  ]
  expect((await read(page))?.slice(1)).toEqual([
    `（1）${fullLine('').slice(3)}附件；`,
    '律师：沈若岚',
    '二〇二四年四月',
  ])
})

test('watermarks part no sentence, and over a scan they are no text', async () => {
  const watermarks = [700, 500, 300].map((y): PlacedLine => [80, y, '仅供青禾律师事务所立案使用', 20, 0.5])
  const first = place([...Array(12).fill(fullLine('')), '货款']).map(
    ([x, y, text]): PlacedLine => [x, y, text.padEnd(30, '应')],
  )
  const pages = [
    [...watermarks, ...first],
    [...watermarks, ...place(['付清。'])],
  ]
  expect(await readPdfText(makeTextPdf(pages), true)).toEqual([
    `${fullLine('').repeat(12)}${'货款'.padEnd(30, '应')}付清。`,
    '（页面上斜印着：仅供青禾律师事务所立案使用）',
  ])
  expect(await read(watermarks, watermarks)).toBeNull()
})

test('scans below the titles of a list of evidence are named, a logo is not', async () => {
  const draw = (edge: number) => ({ data: createCanvas(edge, edge).encodeSync('jpeg'), width: edge, height: edge })
  const pages = [place(['证据一：借条', fullLine('证明')]), place(['证据二：回单'])]
  const titles = ['证据一：借条', fullLine('证明'), '证据二：回单']
  expect(await readPdfText(makeTextPdf(pages, '', draw(1000)), true)).toEqual([
    ...titles,
    '（第 1、2 页上有图片，图上的文字可能没有读出。）',
  ])
  expect(await readPdfText(makeTextPdf(pages, '', draw(300)), true)).toEqual(titles)
})

test('what holds hardly any text is a scan', async () => {
  expect(await read(place(['甲'.repeat(39)]))).toBeNull()
  expect(await read(place(['甲'.repeat(40)]))).toEqual(['甲'.repeat(40)])
  const watermarked = place(['扫描全能王 创建'], 40)
  expect(await read(...Array.from({ length: 6 }, () => watermarked))).toBeNull()
  const typed = place([fullLine(''), fullLine('')])
  expect(await read(typed, [], [])).toBeNull()
  expect(await read(typed, [])).toHaveLength(1)
})

test('a page whose text comes out as other characters has none, a page of rare ones has', async () => {
  const fish = '禁捕鳜鱼、鲥鱼、鳙鱼、鲮鱼、鲻鱼、鲴鱼、鳊鱼'
  const typed = place([fullLine(''), fish])
  const guessed = place(['⠺埙歺氺箱㔾⭯⠺☪楅乾㱋猧粜骺⚇陃㔾渒▘乾屳㹹䄸孑劙妆☈傩꟢⪙小', '䇥储仙⯤┞垧䓿㵃┪鳾埙'])
  const numbered = place(['\u0003\u0004\u0005\u0006 !"#$\u0010\u0011\u0012\u0013\u0014\u0015\u0016\u0017%&()*+,-./01'])
  expect(await read(guessed)).toBeNull()
  expect(await read([...numbered, ...place(['23456789:;<=>?@ABCDEFGHIJKLMNOP'], 700)])).toBeNull()
  expect(await readPdfText(makeTextPdf([typed, guessed]), true)).toEqual([
    fullLine('') + fish,
    '（第 2 页没有读出文字。页上如有内容，不在这里。）',
  ])
})
