// The statutory periods, each with the article that sets it. The order decides between deadlines of the same day.

import type { DeadlineRule } from './deadlineTypes'

/**
 * Shared by the three appeal rules below, for judgments, rulings and rulings on jurisdiction,
 * since the thirty days replace their fifteen or ten alike. The citation is also matched as text:
 * explainExceptions leaves out an exception when a note contains what describeLaw returns for it,
 * here 民事诉讼法第二百八十六条, the title without 中华人民共和国 followed by the article. Written in another form,
 * such as 第286条, it would no longer match, and an exception resting on that article would be told
 * twice, in the note and in the list after 例外.
 */
const NO_DOMICILE = '在国内没有住所的当事人上诉期为三十日（民事诉讼法第二百八十六条），这条规则不适用。'

/**
 * Order counts in a second way: an exception without its own anchorLabel takes that of the first
 * rule here with its anchor. `admin_act_known` has two, so 行政复议申请期限 lends its label, and 行政诉讼起诉期限
 * would if it stood first. The `id` is what `rules` in an exception refers to, so a renamed one
 * loses its exceptions on the card without an error. `amount` and `unit` also decide which
 * exceptions the card shows: countDays makes six months 180 days, so one of three months, 90, is
 * listed as shorter, and one of a year, 365, is not.
 */
export const DEADLINE_RULES: readonly DeadlineRule[] = [
  {
    id: 'civil-appeal-judgment',
    label: '民事一审判决上诉期',
    anchor: 'judgment_served',
    anchorLabel: '判决书送达之日',
    amount: 15,
    unit: 'day',
    lawRef: {
      lawTitle: '中华人民共和国民事诉讼法',
      displayNumber: '第一百七十一条',
      articleId: 'civil-procedure-law-0171',
      paragraph: 1,
    },
    lawQuote: '当事人不服地方人民法院第一审判决的，有权在判决书送达之日起十五日内向上一级人民法院提起上诉。',
    extraNotes: [NO_DOMICILE],
  },
  {
    id: 'civil-appeal-ruling',
    label: '民事一审裁定上诉期',
    anchor: 'ruling_served',
    anchorLabel: '裁定书送达之日',
    amount: 10,
    unit: 'day',
    lawRef: {
      lawTitle: '中华人民共和国民事诉讼法',
      displayNumber: '第一百七十一条',
      articleId: 'civil-procedure-law-0171',
      paragraph: 2,
    },
    lawQuote: '当事人不服地方人民法院第一审裁定的，有权在裁定书送达之日起十日内向上一级人民法院提起上诉。',
    extraNotes: [
      '只有不予受理、对管辖权有异议、驳回起诉三类裁定可以上诉（民事诉讼法第一百五十七条第二款）。',
      NO_DOMICILE,
    ],
  },
  {
    id: 'civil-appeal-jurisdiction-ruling',
    label: '管辖权异议裁定上诉期',
    anchor: 'jurisdiction_ruling_served',
    anchorLabel: '管辖权异议裁定书送达之日',
    amount: 10,
    unit: 'day',
    lawRef: {
      lawTitle: '中华人民共和国民事诉讼法',
      displayNumber: '第一百七十一条',
      articleId: 'civil-procedure-law-0171',
      paragraph: 2,
    },
    lawQuote: '当事人不服地方人民法院第一审裁定的，有权在裁定书送达之日起十日内向上一级人民法院提起上诉。',
    extraNotes: ['可上诉的依据是民事诉讼法第一百五十七条第二款（对管辖权有异议的裁定可以上诉）。', NO_DOMICILE],
  },
  {
    id: 'evidence-period-first-instance',
    label: '一审普通程序举证期限（法定下限）',
    anchor: 'evidence_period_start',
    anchorLabel: '法院确定举证期限之日',
    amount: 15,
    unit: 'day',
    lawRef: {
      lawTitle: '最高人民法院关于适用《中华人民共和国民事诉讼法》的解释',
      displayNumber: '第九十九条',
      articleId: 'sfjs-minsusong-0099',
      paragraph: 2,
    },
    lawQuote: '人民法院确定举证期限，第一审普通程序案件不得少于十五日，当事人提供新的证据的第二审案件不得少于十日。',
    extraNotes: [
      '举证期限由人民法院指定或当事人协商后经法院准许，这里给的是普通程序的法定下限，真实期限以法院通知为准。',
      '简易程序不超过十五日、小额诉讼一般不超过七日（同解释第二百六十六条、第二百七十五条）。',
    ],
    courtDetermined: true,
  },
  {
    id: 'retrial-application',
    label: '申请再审期限',
    anchor: 'judgment_effective',
    anchorLabel: '判决、裁定发生法律效力之日',
    amount: 6,
    unit: 'month',
    lawRef: {
      lawTitle: '中华人民共和国民事诉讼法',
      displayNumber: '第二百一十六条',
      articleId: 'civil-procedure-law-0216',
    },
    lawQuote:
      '当事人申请再审，应当在判决、裁定发生法律效力后六个月内提出；有本法第二百一十一条第一项、第三项、第十二项、第十三项规定情形的，自知道或者应当知道之日起六个月内提出。',
    extraNotes: ['属于后一种情形的，起算点不同，这条规则不适用。'],
  },
  {
    id: 'enforcement-application',
    label: '申请执行期间',
    anchor: 'performance_deadline',
    anchorLabel: '法律文书规定履行期间的最后一日',
    amount: 2,
    unit: 'year',
    lawRef: {
      lawTitle: '中华人民共和国民事诉讼法',
      displayNumber: '第二百五十条',
      articleId: 'civil-procedure-law-0250',
    },
    lawQuote: '申请执行的期间为二年。申请执行时效的中止、中断，适用法律有关诉讼时效中止、中断的规定。',
    extraNotes: ['分期履行的从最后一期履行期限届满之日起算；法律文书未规定履行期间的从生效之日起算（同条第二款）。'],
    allowsInterruption: true,
  },
  {
    id: 'labor-arbitration-limitation',
    label: '劳动争议仲裁时效',
    anchor: 'labor_right_known',
    anchorLabel: '知道或者应当知道权利被侵害之日',
    amount: 1,
    unit: 'year',
    lawRef: {
      lawTitle: '中华人民共和国劳动争议调解仲裁法',
      displayNumber: '第二十七条',
      articleId: 'labor-dispute-mediation-arbitration-law-0027',
    },
    lawQuote: '劳动争议申请仲裁的时效期间为一年。仲裁时效期间从当事人知道或者应当知道其权利被侵害之日起计算。',
    interruptionBasis: '劳动争议调解仲裁法第二十七条第二款：从中断时起，仲裁时效期间重新计算',
    extraNotes: [
      '劳动关系存续期间因拖欠劳动报酬发生争议的，不受一年时效限制；劳动关系终止的，应当自终止之日起一年内提出（同条第四款）。',
    ],
    allowsInterruption: true,
  },
  {
    id: 'admin-reconsideration',
    label: '行政复议申请期限',
    anchor: 'admin_act_known',
    anchorLabel: '知道或者应当知道行政行为之日',
    amount: 60,
    unit: 'day',
    lawRef: {
      lawTitle: '中华人民共和国行政复议法',
      displayNumber: '第二十条',
      articleId: 'administrative-reconsideration-law-0020',
    },
    lawQuote:
      '公民、法人或者其他组织认为行政行为侵犯其合法权益的，可以自知道或者应当知道该行政行为之日起六十日内提出行政复议申请；但是法律规定的申请期限超过六十日的除外。',
    extraNotes: [
      '作出行政行为时未告知复议权利、复议机关和申请期限的，期限自知道这些事项之日起算，但最长不超过一年（同条第三款）。',
    ],
  },
  {
    id: 'admin-litigation',
    label: '行政诉讼起诉期限',
    anchor: 'admin_act_known',
    anchorLabel: '知道或者应当知道作出行政行为之日',
    amount: 6,
    unit: 'month',
    lawRef: {
      lawTitle: '中华人民共和国行政诉讼法',
      displayNumber: '第四十六条',
      articleId: 'administrative-procedure-law-0046',
    },
    lawQuote:
      '公民、法人或者其他组织直接向人民法院提起诉讼的，应当自知道或者应当知道作出行政行为之日起六个月内提出。法律另有规定的除外。',
    extraNotes: [
      '有些行政行为不能直接起诉，应当先申请行政复议：当场作出的行政处罚，侵犯已依法取得的自然资源所有权或者使用权的决定，行政机关未履行法定职责，不予公开政府信息，以及法律、行政法规规定的其他情形（行政复议法第二十三条）。这类案件先看行政复议申请期限。',
      '这是直接起诉的期限；经过复议的按行政诉讼法第四十五条自收到复议决定之日起十五日内起诉。',
      '因不动产提起诉讼超过二十年、其他案件超过五年的，人民法院不予受理（同条第二款）。',
    ],
  },
  {
    id: 'civil-limitation',
    label: '普通诉讼时效',
    anchor: 'claim_known',
    anchorLabel: '知道或者应当知道权利受到损害以及义务人之日',
    amount: 3,
    unit: 'year',
    lawRef: { lawTitle: '中华人民共和国民法典', displayNumber: '第一百八十八条', articleId: 'civil-code-0188' },
    lawQuote:
      '向人民法院请求保护民事权利的诉讼时效期间为三年。法律另有规定的，依照其规定。诉讼时效期间自权利人知道或者应当知道权利受到损害以及义务人之日起计算。',
    extraNotes: ['自权利受到损害之日起超过二十年人民法院不予保护（同条第二款），有特殊情况可申请延长。'],
    allowsInterruption: true,
  },
]
