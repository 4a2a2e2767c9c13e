import fc from 'fast-check'
import { expect, test } from 'vitest'
import { beginPass } from './beginPass'
import {
  createMaskState,
  hasReplacements,
  maskMessages,
  maskTermsForNames,
  maskText,
  seedMaskTerms,
  seedRedactions,
} from './masking'
import type { MaskTerm } from './maskTerms'
import { discoverMaskTerms } from './partyDiscovery'
import type { NumberPersons } from './pseudonyms'
import { createStreamRestorer, restoreText } from './restoring'
import { streamAnswer } from './testAnswers'

type Pass = {
  names?: (MaskTerm | string)[]
  hidden?: string[]
  isStatuteVocabulary?: (term: string) => boolean
  numberPersons?: NumberPersons
}

function mask(text: string, { names = [], hidden = [], isStatuteVocabulary, numberPersons }: Pass = {}) {
  const state = createMaskState()
  const terms = names.flatMap((name) => (typeof name === 'string' ? maskTermsForNames([name]) : name))
  seedRedactions(state, hidden, text)
  seedMaskTerms(state, terms, text, isStatuteVocabulary, numberPersons)
  const masked = maskText(text, state)
  return { state, masked, restored: restoreText(masked, state) }
}

const company = (value: string, ordinal?: number): MaskTerm => ({ value, kind: 'company', ordinal })

const CLIENT = '北京鼎川机电有限公司'
const OTHER = '蓝海科技有限公司'

const cases: (Pass & { why: string; text: string; masked: string; restored?: string })[] = [
  {
    why: 'persons by surname',
    names: ['张三', '欧阳明华', '阿依古丽·买买提'],
    text: '张三与欧阳明华、阿依古丽·买买提',
    masked: '张某甲与欧阳某甲、阿某甲',
  },
  { why: 'a second surname counts on', names: ['张三', '张四'], text: '张四、张三', masked: '张某乙、张某甲' },
  { why: 'the text has 张某 already', names: ['张三'], text: '张某与张三', masked: '张某与张某甲' },
  {
    why: 'companies in the order of the list',
    names: [CLIENT, OTHER],
    text: `${OTHER}诉${CLIENT}`,
    masked: '乙公司诉甲公司',
  },
  {
    why: 'no pseudonym runs into 方',
    names: ['李明', '李强'],
    text: '甲方李明，乙方李强方应付李明5万元',
    masked: '甲方李某甲，乙方李某乙一方应付李某甲5万元',
  },
  {
    why: 'short forms that only one company has',
    names: [CLIENT, '上海远景投资有限公司', '北京远景科技有限公司', '远景公司'],
    text: `${CLIENT}，北京鼎川机电公司、鼎川公司、北京鼎川公司、北京鼎川，远景公司`,
    masked: '甲公司，甲公司、甲公司、甲公司、甲公司，乙公司',
  },
  {
    why: 'a listed word in other letters, widths and blanks, but no everyday word',
    names: ['Falcon', 'Will'],
    hidden: ['Project Blue', '代号 A-7'],
    text: 'PROJECT BLUE、ｐｒｏｊｅｃｔ　Blue、代号a－7，FALCON计划、falcon 计划。Will says: I will.',
    masked: '【已隐去1】、【已隐去1】、【已隐去2】，甲公司计划、甲公司 计划。小甲 says: I will.',
    restored: '【已隐去1】、【已隐去1】、【已隐去2】，FALCON计划、falcon 计划。Will says: I will.',
  },
  {
    why: 'a word with signs that are written in several ways, and a number in groups',
    names: [],
    hidden: ['25℃工艺', '3.2万元/㎡', '蓝鲸II期', '③号地块', '13800138000'],
    text: '25℃工艺，3.2万元/㎡，蓝鲸Ⅱ期，③号地块，138 0013 8000',
    masked: '【已隐去1】，【已隐去2】，【已隐去3】，【已隐去4】，【已隐去5】',
    restored: '【已隐去1】，【已隐去2】，【已隐去3】，【已隐去4】，【已隐去5】',
  },
  {
    why: 'a sum with commas between its thousands, or without',
    names: [],
    hidden: ['1280万', '3,500,000.00元', '12800000'],
    text: '底价1,280万元、1，280万，即12,800,000元；保底3500000.00元，另付1,280元',
    masked: '底价【已隐去1】元、【已隐去1】，即【已隐去3】元；保底【已隐去2】，另付1,280元',
    restored: '底价【已隐去1】元、【已隐去1】，即【已隐去3】元；保底【已隐去2】，另付1,280元',
  },
  {
    why: 'a word with other quotation marks, or without',
    names: [],
    hidden: ['"北辰"计划', '蓝鲸项目'],
    text: '代号：“北辰”计划，{"a":"「蓝鲸」项目和北辰计划"}',
    masked: '代号：“【已隐去1】，{"a":"「【已隐去2】和【已隐去1】"}',
    restored: '代号：“【已隐去1】，{"a":"「【已隐去2】和【已隐去1】"}',
  },
  ...[
    '看见蓝鲸，计划明天再去；蓝鲸——计划之外',
    '- 蓝鲸\n- 计划\n\n## 蓝鲸\n\n## 计划\n| 蓝鲸 | 计划 |',
    '天，衡、天-衡',
    'The project. Falcon flies. abc1234、ABC 1234元、A7纸、方案A 7天',
    '35%股权，3.5的股权',
  ].map((text) => ({
    why: 'its characters side by side are not the word',
    names: [],
    hidden: ['蓝鲸计划', '天衡', 'Project Falcon', 'ABC-123', 'A-7', '3.5%股权'],
    text,
    masked: text,
  })),
  {
    why: 'a court is no party, though its place is called like one',
    names: ['临川置业有限公司', '东湖集团有限公司', '高明'],
    text: '高明诉临川市场部，临川区人民法院、临川市东乡区人民法院、东湖新技术开发区人民法院、佛山市高明区人民法院',
    masked:
      '高某甲诉甲公司市场部，临川区人民法院、临川市东乡区人民法院、东湖新技术开发区人民法院、佛山市高明区人民法院',
  },
  {
    why: 'a district is not the hospital that is called after it',
    names: ['昆山开发区医院'],
    text: '昆山开发区医院拒绝赔偿，开发区说管不了',
    masked: '甲医院拒绝赔偿，开发区说管不了',
  },
  {
    why: 'a brand from a small town, where its company is not named in full',
    names: ['芜湖楚鑫置业有限公司'],
    text: '楚鑫置业没付款，找楚鑫谈过，芜湖也去了',
    masked: '甲公司没付款，找甲公司谈过，芜湖也去了',
  },
  {
    why: 'the short name that the text itself gives a company',
    names: ['中国国际航空股份有限公司'],
    text: '中国国际航空股份有限公司（以下简称“国航”）延误，国航应赔偿',
    masked: '甲公司（以下简称“甲公司”）延误，甲公司应赔偿',
  },
  {
    why: 'firms and branches by a few of their characters',
    names: [
      '西安天山雪莲清真食品厂',
      '天山雪莲食品厂',
      '远景物流有限公司西安分公司',
      '远景西安分公司',
      '远景物流有限公司',
    ],
    text: '西安天山雪莲清真食品厂（天山雪莲食品厂）、远景物流有限公司西安分公司（远景西安分公司）、远景物流有限公司',
    masked: '甲厂（甲厂）、乙公司（乙公司）、丙公司',
  },
  {
    why: 'a party of another case with the same beginning is not meant',
    names: ['上海鼎川贸易有限公司', CLIENT],
    text: `${CLIENT}与鼎川公司`,
    masked: '甲公司与甲公司',
  },
  {
    why: 'a short name that is listed too',
    names: ['鼎川公司', CLIENT],
    text: `鼎川公司与${CLIENT}`,
    masked: '甲公司与甲公司',
  },
  {
    why: 'a brand alone, unless it is a word or reaches into one',
    names: ['北京中禾能源有限公司', '上海远景实业有限公司', CLIENT],
    text: `${CLIENT}、北京中禾能源有限公司与上海远景实业有限公司：鼎川付款，其中禾苗归远景`,
    masked: '丙公司、甲公司与乙公司：丙公司付款，其中禾苗归远景',
  },
  {
    why: 'a hospital, and the court of its county',
    names: ['云泽县人民医院'],
    text: '向云泽县人民法院起诉云泽县人民医院。人民医院在人民路，欠人民币3万元',
    masked: '向云泽县人民法院起诉甲医院。甲医院在人民路，欠人民币3万元',
  },
  {
    why: 'a firm that is called after its owner',
    names: ['深圳市贺喜快递服务部', '贺喜'],
    text: '深圳市贺喜快递服务部的经营者贺喜',
    masked: '甲店的经营者贺某甲',
  },
  { why: 'an absent company takes no letter', names: [CLIENT, OTHER], text: OTHER, masked: '甲公司' },
  { why: 'a company of a roster keeps its letter', names: [company(OTHER, 1)], text: OTHER, masked: '乙公司' },
  {
    why: 'two rosters with a first company',
    names: [company(CLIENT, 0), company(OTHER, 0)],
    text: `${CLIENT}、${OTHER}`,
    masked: '甲公司、乙公司',
  },
  {
    why: 'short forms',
    names: [CLIENT],
    text: `${CLIENT}，北京鼎川机电，鼎川机电，鼎川`,
    masked: '甲公司，甲公司，甲公司，甲公司',
  },
  {
    why: '市 belongs to the city',
    names: ['深圳市鼎川机电有限公司'],
    text: '鼎川机电、深圳鼎川机电',
    masked: '甲公司、甲公司',
  },
  {
    why: 'no short form without a legal form',
    names: ['广州市人民政府'],
    text: '广州市人民政府报市人民政府',
    masked: '甲人民政府报市人民政府',
  },
  {
    why: 'no short form that statutes use',
    names: ['上海融资租赁有限公司'],
    isStatuteVocabulary: (term) => term === '融资租赁',
    text: '上海融资租赁有限公司的融资租赁合同',
    masked: '甲公司的融资租赁合同',
  },
  {
    why: 'given names that nobody else has, and that are no word',
    names: ['尚云鹤', '王建国', '荆雨彤', '麻子轩', '熊子轩'],
    text: '尚云鹤与荆雨彤、王建国、麻子轩、熊子轩。云鹤说雨彤在建国后见过子轩',
    masked: '尚某甲与荆某甲、王某甲、麻某甲、熊某甲。尚某甲说荆某甲在建国后见过小甲',
  },
  {
    why: 'somebody else may have the same given name',
    names: ['尚云鹤'],
    text: '尚云鹤与陈云鹤',
    masked: '尚某甲与陈某甲',
  },
  { why: 'a name printed wide', names: ['张三'], text: '原告：张　三', masked: '原告：张某甲' },
  {
    why: 'the other brackets',
    names: ['鼎川（北京）机电有限公司'],
    text: '鼎川(北京)机电有限公司',
    masked: '甲公司',
  },
  {
    why: 'without the province',
    names: ['新疆天域棉业集团有限公司', '浙江省青屿建材有限公司'],
    text: '天域棉业、青屿建材',
    masked: '甲公司、乙公司',
  },
  {
    why: 'without the trades at its end',
    names: ['成都麦浪餐饮管理有限公司锦江分公司', '临川置业发展集团有限公司'],
    text: '麦浪餐饮、临川置业公司',
    masked: '甲公司、乙公司',
  },
  {
    why: 'the brand with the first of its trades',
    names: ['青岛海蓝信息技术有限公司', '青岛海蓝物流有限公司'],
    text: '海蓝信息、海蓝物流',
    masked: '甲公司、乙公司',
  },
  {
    why: 'without the place in brackets',
    names: ['青屿建材（宁波）有限公司'],
    text: '青屿建材对隐蔽瑕疵负责',
    masked: '甲公司对隐蔽瑕疵负责',
  },
  {
    why: 'the name that the text itself agrees on',
    names: ['青岛海韵物流有限公司'],
    text: '青岛海韵物流有限公司（以下简称“海韵公司”）、海韵公司',
    masked: '甲公司（以下简称“甲公司”）、甲公司',
  },
  {
    why: 'a role is no name',
    names: ['青岛海韵物流有限公司'],
    text: '青岛海韵物流有限公司（以下简称出租方）、青岛海韵物流有限公司（以下简称物流公司），出租方、物流公司',
    masked: '甲公司（以下简称出租方）、甲公司（以下简称物流公司），出租方、物流公司',
  },
  {
    why: 'a never-send word goes also where the next word begins before it ends',
    hidden: ['李明'],
    text: '小李明天来',
    masked: '小【已隐去1】天来',
    restored: '小【已隐去1】天来',
  },
  {
    why: 'never-send words come first and stay hidden',
    names: ['鼎川机电'],
    hidden: ['没有', '鼎川机电', '北极星'],
    text: '鼎川机电的北极星计划',
    masked: '【已隐去1】的【已隐去2】计划',
    restored: '【已隐去1】的【已隐去2】计划',
  },
  {
    why: 'a number behind a name makes no other pseudonym',
    names: [company(CLIENT, 0), OTHER],
    text: `${CLIENT}2023年5月10日与${OTHER}签订`,
    masked: '甲公司2023年5月10日与乙公司签订',
  },
  {
    why: 'a character before a name makes no other pseudonym',
    names: [...Array.from({ length: 10 }, (_, index) => `第${index}号公司`), OTHER, '张三'],
    text: `第0号公司第1号公司第2号公司第3号公司第4号公司第5号公司第6号公司第7号公司第8号公司第9号公司，张三主张${OTHER}付款`,
    masked: '甲公司乙公司丙公司丁公司戊公司己公司庚公司辛公司壬公司癸公司，张某乙主张某甲公司付款',
  },
  {
    why: 'a pseudonym of the text itself stays',
    names: ['李明', '李某'],
    text: '李明引用李某案',
    masked: '李某甲引用李某案',
  },
  {
    why: 'nobody gets the pseudonym of somebody else',
    names: ['李明', '李强'],
    text: '李明和李强没有来，双方均认可的出借人甲、李某乙到场',
    masked: '李某甲和李某丙没有来，双方均认可的出借人甲、李某乙到场',
  },
  {
    why: 'a label from elsewhere is not this one',
    text: '【身份证1】与11010519491231002X',
    masked: '【身份证1】与【身份证2】',
  },
  {
    why: 'a name within an address comes back with it',
    names: ['鼎川机电'],
    text: '住所地：北京市海淀区鼎川机电大厦3层，联系鼎川机电',
    masked: '住所地：【地址1】，联系甲公司',
  },
  {
    why: 'an address ends before the bracket around it, and is known again without its word',
    text: '（送达地址：广东省深圳市南山区科苑路15号），寄到广东省深圳市南山区科苑路15号，不是科苑路151号',
    masked: '（送达地址：【地址1】），寄到【地址1】，不是【地址2】',
  },
  {
    why: 'the facts of a case in JSON, which stays whole',
    text: '[{"field":"送达地址","value":"广东省深圳市南山区科技园1号"},{"field":"护照","value":"E12345678"},{"field":"权证","value":"a"}]',
    masked:
      '[{"field":"送达地址","value":"【地址1】"},{"field":"护照","value":"【证件号1】"},{"field":"权证","value":"a"}]',
  },
  { why: 'what looks like a pattern', names: ['$&(a'], text: '由$&(a签收', masked: '由$某甲签收' },
]
for (const { why, text, masked, restored = text, ...pass } of cases) {
  test(`${text}: ${why}`, () => {
    expect(mask(text, pass)).toMatchObject({ masked, restored })
  })
}

const writings = {
  蓝鲸计划: [
    ...['==蓝鲸==计划', '`蓝鲸`计划', '[蓝鲸](https://a.cn/b?c=1)计划', '蓝鲸（计划）', '蓝鲸｜计划', '蓝鲸-\n计划'],
    ...['藍鯨（計劃）', '蓝🐳鲸计划'],
  ],
  云栖酒店: ['> 云栖\n> 酒店', '云栖<br>酒店', '云栖\\n酒店'],
  沪A12345: ['沪A·12345', '沪A 12345'],
  'Project Falcon': ['Project-Falcon', 'project_falcon', 'Project Fal-\ncon'],
  'ABC-123': ['abc123', 'ABC 123'],
  底价1280万: ['底价：1,280万'],
}
for (const [word, texts] of Object.entries(writings)) {
  test(`${word} never leaves, whatever signs stand in it`, () => {
    const sent = texts.map((text) => mask(text, { hidden: [word] }).masked.replace(/[=`>[）\s]/g, ''))
    expect(sent).toEqual(texts.map(() => '【已隐去1】'))
  })
}

test('one pass numbers all messages together and counts names by place, identifiers by value', () => {
  const card = '11010519491231002X'
  const image = { type: 'image_url' as const, image_url: { url: 'data:image/png;base64,AAAA' } }
  const messages = [
    { role: 'system' as const, content: `张三，${card}，北极星` },
    { role: 'user' as const, content: [{ type: 'text' as const, text: `${card}属于张三，13800138000` }, image] },
  ]
  const corpus = `张三，${card}，北极星\n${card}属于张三，13800138000`
  const state = createMaskState()
  seedRedactions(state, ['北极星'], corpus)
  seedMaskTerms(state, maskTermsForNames(['张三']), corpus)
  expect(maskMessages(messages, state)).toEqual([
    { role: 'system', content: '张某甲，【身份证1】，【已隐去1】' },
    { role: 'user', content: [{ type: 'text', text: '【身份证1】属于张某甲，【手机号1】' }, image] },
  ])
  expect(state).toMatchObject({ counters: { 当事人: 2, 身份证: 1, 手机号: 1, 永不发送: 1 }, redactions: 1 })
})

test('an address that only a later message names for one is replaced in the earlier ones', () => {
  const place = '广东省深圳市南山区科苑路15号'
  const messages = [`收件人：${place}`, `送达地址：${place}`].map((content) => ({ content }))
  const state = createMaskState()
  seedMaskTerms(state, discoverMaskTerms(messages.map(({ content }) => content).join('\n')), '')
  expect(maskMessages(messages, state)).toEqual([{ content: '收件人：【地址1】' }, { content: '送达地址：【地址1】' }])
})

test('who is never sent leaves by no other name either', () => {
  const names: (MaskTerm | string)[] = [CLIENT, OTHER, '王海涛', { value: '王总', kind: 'person', isFound: true }]
  const text = `${CLIENT}来函，鼎川和蓝海都急。海涛说没钱，王总不在`
  const { masked, restored } = mask(text, { names, hidden: [CLIENT, '王海涛'] })
  expect(masked).toBe('【已隐去1】来函，【已隐去1】和甲公司都急。【已隐去2】说没钱，【已隐去2】总不在')
  expect(restored).toBe('【已隐去1】来函，【已隐去1】和蓝海都急。【已隐去2】说没钱，【已隐去2】总不在')
})

test('a case of the library keeps its name, unless a client is called like one of its parties', () => {
  const isStatuteVocabulary = (term: string) => term === '荣宝英诉王阳案'
  const found = ['荣宝英', '王阳', '谢春生'].map((value): MaskTerm => ({ value, kind: 'person', isFound: true }))
  const text = '荣宝英诉王阳案里，荣宝英有没有责任？谢春生也骨质疏松'
  expect(mask(text, { names: found, isStatuteVocabulary }).masked).toBe(text.replace('谢春生', '谢某甲'))
  expect(mask(text, { names: ['王阳', ...found], isStatuteVocabulary }).masked).toBe(
    '荣某甲诉王某甲案里，荣某甲有没有责任？谢某甲也骨质疏松',
  )
})

test('a pass that only hides words has changed the text too', () => {
  expect(hasReplacements(mask('北极星').state)).toBe(false)
  expect(hasReplacements(mask('北极星', { hidden: ['北极星'] }).state)).toBe(true)
})

test('a free answer may put a year behind a pseudonym', () => {
  const { state } = mask(`${CLIENT}与${OTHER}`, { names: [company(CLIENT, 0), company(OTHER, 0)] })
  const answer = '甲公司2023年起诉乙公司，乙公司于2024年应诉'
  const restored = `${CLIENT}2023年起诉${OTHER}，${OTHER}于2024年应诉`
  expect(restoreText(answer, state)).toBe(restored)
  expect(streamAnswer([...answer], state)).toBe(restored)
})

test('nothing behind a name is read into it, in the text or in an answer', () => {
  const name = fc.constantFrom('李明', '李强', '李国华', '张三', '张强', CLIENT, OTHER, '远景实业有限公司')
  const rest = fc.oneof(
    fc.integer({ min: 1, max: 99 }).map((sum) => `${sum}万元`),
    fc.integer({ min: 1990, max: 2030 }).map((year) => `${year}年3月`),
    fc.integer({ min: 1, max: 100 }).map((share) => `${share}%的股权`),
    fc.constantFrom('方应付款', '一万元', '三人', '、', '和', '（乙方）', '某次', '甲方', '等2人'),
  )
  const sentence = fc.array(fc.tuple(name, rest), { minLength: 4, maxLength: 12 })
  fc.assert(
    fc.property(sentence, sentence, (text, answer) => {
      const names = [...new Set(text.map(([party]) => party))]
      const { state, masked, restored } = mask(text.flat().join(''), { names })
      expect(restored).toBe(text.flat().join(''))
      // The figures leave as they stand.
      expect(masked.match(/\d+/g)).toEqual(text.flat().join('').match(/\d+/g))
      const known = answer.filter(([party]) => names.includes(party))
      const given = known.map(([party, more]) => `判令${state.terms.get(party)}${more}`).join('，')
      expect(restoreText(given, state)).toBe(known.map(([party, more]) => `判令${party}${more}`).join('，'))
    }),
  )
})

test('an answer names a company in full, and quotes it as it was written', () => {
  const text = `原告${CLIENT}。被告多次向鼎川公司付款。`
  const { state } = mask(text, { names: [CLIENT] })
  expect(restoreText('应由甲公司举证：被告多次向甲公司付款。', state)).toBe(
    `应由${CLIENT}举证：被告多次向鼎川公司付款。`,
  )
  // In its own words.
  expect(restoreText('被告多次向甲公司转账。', state)).toBe(`被告多次向${CLIENT}转账。`)
})

test('a trademark that is called like its company comes back as a trademark', () => {
  const { state } = mask(`${CLIENT}持有“鼎川”商标。`, { names: [CLIENT] })
  const answer = (name: string, party: string) => `许可使用“${name}”标识和${name}牌，"${name}\\"，由${party}监督。`
  expect(restoreText(answer('甲公司', '甲公司'), state)).toBe(answer('鼎川', CLIENT))
  const short = '“甲公司”商标、甲公司注册商标归甲公司'
  expect(streamAnswer([...short], state)).toBe(`“鼎川”商标、鼎川注册商标归${CLIENT}`)
})

test('a party of a structured answer has its full name, whatever the text says between quotation marks', () => {
  const { state } = mask(`原告${CLIENT}（以下简称“鼎川机电”）`, { names: [CLIENT] })
  const answer = (party: string, name: string) =>
    `{"原告":"${party}","被告": ["${party}"\n],"内容":"即\\"${name}\\"。","参数":"{\\"原告\\":\\"${party}\\"}"}`
  expect(restoreText(answer('甲公司', '甲公司'), state)).toBe(answer(CLIENT, '鼎川机电'))
  expect(streamAnswer([...answer('甲公司', '甲公司')], state)).toBe(answer(CLIENT, '鼎川机电'))
})

test('who is called 大海 too, or 陈总 behind the same words, comes back with his whole name', () => {
  const text = '陈立新到场。2024年6月18日，陈总来电'
  const rules = { force: maskTermsForNames(['陈立新']), redact: [], isStatuteVocabulary: () => false }
  const other = beginPass('胡大海借了3万元。大海说下月还', rules)
  expect(restoreText('胡某甲应还款', other)).toBe('胡大海应还款')
  const state = beginPass(text, rules)
  expect(restoreText(maskText(text, state), state)).toBe(text)
  const answer = '2024年6月18日，陈某甲来电。2024年6月18日，陈某总来电'
  expect(restoreText(answer, state)).toBe('2024年6月18日，陈立新来电。2024年6月18日，陈总来电')
  expect(streamAnswer([...answer], state)).toBe(restoreText(answer, state))
})

test('an answer in the characters of Hong Kong has the names too', () => {
  const text = '張麗華的身份證號碼11010519491231002X，東莞華強有限公司尚欠貨款'
  const state = beginPass(text, { force: [], redact: [], isStatuteVocabulary: () => false }, [], new Map())
  expect(restoreText(maskText(text, state), state)).toBe(text)
  const answer = '張某甲（【身份證1】）訴甲公司，張某甲應舉證'
  const restored = '張麗華（11010519491231002X）訴東莞華強有限公司，張麗華應舉證'
  expect(restoreText(answer, state)).toBe(restored)
  expect(streamAnswer([...answer], state)).toBe(restored)
})

test('what a model cites of other cases names no party of this one', () => {
  const { state } = mask(`王海涛诉${CLIENT}、${OTHER}`, { names: ['王海涛', CLIENT, OTHER] })
  const cited = '公报案例“王某诉甲公司”、甲公司诉张某某案与王某某的说法'
  expect(restoreText(cited, state)).toBe(cited)
  expect(streamAnswer([...cited], state)).toBe(cited)
  expect(restoreText('王某甲诉甲公司，甲公司诉乙公司', state)).toBe(`王海涛诉${CLIENT}，${CLIENT}诉${OTHER}`)
  const compared = (party: string) =>
    `在张某诉甲公司案中，法院认为甲公司有过错，判令甲公司赔偿。该案中甲公司上诉；本案${party}也有。原告王某诉${party}，${party}败诉`
  expect(restoreText(compared('甲公司'), state)).toBe(compared(CLIENT))
  expect(streamAnswer([...compared('甲公司')], state)).toBe(compared(CLIENT))
  expect(restoreText('原告王某甲诉称某平台未退款', state)).toBe('原告王海涛诉称某平台未退款')
})

test('by its source, by a stranger or by a bare letter a model tells that it speaks of other parties', () => {
  const number = '（2021）浙0102民初1号'
  const { state } = mask(`（2021）浙 0102 民初 1 号：王海涛、欧阳明远诉${CLIENT}、${OTHER}`, {
    names: ['王海涛', '欧阳明远', CLIENT, OTHER],
  })
  const others = [
    '（2021）沪01民终123号王某与甲公司房屋租赁合同纠纷案',
    '“王某甲诉甲公司”案（公报2015年第3期）',
    '丙、乙公司负连带责任',
    '指导案例24号：荣某诉王某甲、甲公司机动车交通事故责任纠纷案',
    '甲公司与乙公司建设工程施工合同纠纷案，（2020）浙01民终45号，乙公司败诉',
    '（2019）最高法民申9号案中，甲公司主张解除',
    '（2019）最高法民终123号案中认为，甲公司未付款。乙公司起诉后，甲公司以质量问题抗辩',
    '公报2015年第3期“甲公司诉乙公司居间合同纠纷案”，该案中甲公司败诉',
    '指导性案例18号：中兴公司诉王某甲劳动合同纠纷案',
    '## 类似案例\n\n1. 甲公司诉乙公司买卖合同纠纷案\n   裁判要旨：甲公司逾期验收。\n2. 王某甲诉甲公司承揽合同纠纷案',
    '**（2020）沪02民终678号**\n\n- 基本案情：甲公司未付尾款。\n- 裁判结果：判令甲公司付款',
    '| （2020）粤03民终1234号 | 甲公司逾期验收 |',
    '例如，甲公司向乙公司购买设备后拒付货款',
    '在某案中，甲公司拖欠乙公司货款。法院判令甲公司付款',
    '曾有一起案件，甲公司拒付尾款',
    '《人民司法》2020年第8期刊登的王某甲诉甲公司保证合同纠纷案，法院驳回',
    '**1. 甲公司与乙公司买卖合同纠纷案**\n案号：（2021）鲁02民终999号\n裁判要旨：甲公司逾期验收',
    '广州中院也判过类似的：甲公司收货后一年才提异议',
    '有一个很像的案子，王某甲给甲公司转了二十万',
    '以（2020）浙01民终3322号为例，甲公司只有截图',
    '在北京高院审理的一起案件中，甲公司的抗辩未获支持',
  ]
  const own = [
    [
      '王某甲与甲公司买卖合同纠纷一案，不服(2021)浙0102民初1号判决',
      `王海涛与${CLIENT}买卖合同纠纷一案，不服(2021)浙0102民初1号判决`,
    ],
    [`${number}案中，甲公司败诉`, `${number}案中，${CLIENT}败诉`],
    ['（2021）浙 0102 民初 1 号案中，甲公司败诉', `（2021）浙 0102 民初 1 号案中，${CLIENT}败诉`],
    ['2021浙0102民初1号案中，甲公司败诉', `2021浙0102民初1号案中，${CLIENT}败诉`],
    ['王某诉甲公司买卖合同纠纷一案', `王某诉${CLIENT}买卖合同纠纷一案`],
    ['类案中，甲公司这样的卖方多败诉', `类案中，${CLIENT}这样的卖方多败诉`],
    ['例如，甲公司可以要求乙公司付款', `例如，${CLIENT}可以要求${OTHER}付款`],
    ['参照（2019）最高法民终123号判决，甲公司可以上诉', `参照（2019）最高法民终123号判决，${CLIENT}可以上诉`],
    ['在某案中，甲公司败诉。本案中，甲公司有证据', `在某案中，甲公司败诉。本案中，${CLIENT}有证据`],
    ['在某案中，甲公司败诉。甲公司的情况类似，乙公司也是', `在某案中，甲公司败诉。${CLIENT}的情况类似，${OTHER}也是`],
    ['（2024）浙律函字第12号\n\n致：甲公司', `（2024）浙律函字第12号\n\n致：${CLIENT}`],
    ['《解释》（法释〔2020〕17号）：甲公司应通知', `《解释》（法释〔2020〕17号）：${CLIENT}应通知`],
    ['自己和甲公司签约', `自己和${CLIENT}签约`],
    ['甲、乙公司负连带责任', `${CLIENT}、${OTHER}负连带责任`],
    ['依公报案例，王某甲诉甲公司有理', `依公报案例，王海涛诉${CLIENT}有理`],
    ['王某甲、乙公司和欧阳某甲诉甲公司', `王海涛、${OTHER}和欧阳明远诉${CLIENT}`],
  ]
  for (const [answer = '', restored = ''] of [...others.map((text) => [text, text]), ...own]) {
    expect(restoreText(answer, state)).toBe(restored)
    expect(streamAnswer([...answer], state)).toBe(restored)
  }
})

test('a firm with thirty clients of one surname can still tell them apart', () => {
  const names = ['李国强', '李晓梅', company('天宇鼎川公司', 27), company('海蓝鼎川公司', 132)]
  const numberPersons: NumberPersons = (persons) => persons.map(({ name }) => (name === '李国强' ? 26 : 36))
  const { masked, restored, state } = mask('李国强诉李晓梅、天宇鼎川公司，海蓝鼎川公司', { names, numberPersons })
  expect(masked).toBe('李甲某庚诉李乙某庚、甲某辛公司，甲乙某丙公司')
  expect(restored).toBe('李国强诉李晓梅、天宇鼎川公司，海蓝鼎川公司')
  expect(streamAnswer(['李甲某', '庚诉甲某', '辛公司'], state)).toBe('李国强诉天宇鼎川公司')
})

test('a streamed answer never shows half a pseudonym, and a name only with the next words', () => {
  const { state } = mask(`张三、${CLIENT}，11010519491231002X`, { names: ['张三', CLIENT] })
  const shown: string[] = []
  const restorer = createStreamRestorer(state, (text) => shown.push(text))
  const next = '于2024年6月18日签订买卖合同一份'
  for (const delta of ['【身份', '证 1】见【材料', '3】，甲', '方即甲', '公司', next, '。张', '某甲', next, '，甲'])
    restorer.push(delta)
  const known = ['11010519491231002X见', '【材料3】，', '甲方即', `${CLIENT}${next}`, '。', `张三${next}`, '，']
  expect(shown).toEqual(known)
  restorer.flush()
  expect(shown.at(-1)).toBe('甲')
})

test('what goes out comes back letter by letter, whole and in pieces', () => {
  const random = createRandom(7)
  const pick = <Item>(items: readonly Item[]): Item => items[Math.floor(random() * items.length)] as Item
  for (let round = 0; round < 150; round++) {
    const text = Array.from({ length: 40 }, () => pick([...NAMES, ...BETWEEN])).join('')
    const names = NAMES.filter(() => random() < 0.7).map((name) => (random() < 0.3 ? company(name, 0) : name))
    const { state, masked, restored } = mask(text, { names })
    expect(restored).toBe(text)
    const pieces: string[] = []
    for (let start = 0; start < masked.length; ) {
      const length = 1 + Math.floor(random() * 6)
      pieces.push(masked.slice(start, start + length))
      start += length
    }
    expect(streamAnswer(pieces, state)).toBe(text)
  }
})

const NAMES = [
  ...['张三', '张四', '李明', '方圆', '东方明', '王海涛', '主父偃', '公孙策'],
  ...Array.from('甲子丑寅卯辰巳午未申酉戌亥', (name) => `${name}星${name}贸易公司`),
]
const BETWEEN = [
  ...[
    '2023年5月',
    '2',
    '3',
    '23',
    '东',
    '张',
    '主张',
    '甲',
    '公司',
    '某',
    '某公司',
    '甲公司',
    '张某',
    '张某2',
    '，',
    '与',
  ],
  ...[
    '【',
    '】',
    '【身份证1】',
    '11010519491231002X',
    '手机13800138000',
    '住址：北京市海淀区张三路5号',
    '\n',
    '微信：',
  ],
]

/** The same numbers in each run. */
function createRandom(seed: number): () => number {
  let value = seed
  return () => {
    value = (value * 48271) % 2147483647
    return value / 2147483647
  }
}
