// The dates that a lawyer relies on, where date arithmetic tends to go wrong.

import { expect, test, vi } from 'vitest'
import { DEADLINE_RULES } from './deadlineRules'
import {
  computeDeadlines,
  computeDeadlinesByContract,
  daysUntil,
  deadlineDaysLabel,
  deadlineTone,
  reminderDates,
} from './deadlines'
import type { DeadlineAnchor } from './deadlineTypes'

// A made-up notice: the program's own table changes every year. No other year is verified here.
vi.mock('./holidayArrangements', () => ({
  HOLIDAY_ARRANGEMENTS: [
    {
      year: 2026,
      verified: true,
      holidays: [1, 2, 3, 4, 5, 6, 7].map((day) => `2026-10-0${day}`).concat('2026-06-19', '2026-12-31'),
      workdays: ['2026-06-20'],
    },
  ],
}))

const ruleCases = [
  {
    rule: 'civil-answer',
    period: '15 days: Civil Procedure Law, article 128',
    cases: [{ from: '2026-12-22', due: '2027-01-06', why: 'the year turns' }],
  },
  {
    rule: 'jurisdiction-objection',
    period: 'while the answer may be given: Civil Procedure Law, article 130',
    cases: [{ from: '2028-02-20', due: '2028-03-06', why: 'the leap day is one of the 15' }],
  },
  {
    rule: 'civil-appeal-judgment',
    period: '15 days, the day of service not counted: Civil Procedure Law, articles 171 and 85',
    cases: [
      { from: '2027-04-20', due: '2027-05-05', why: 'April has 30 days' },
      { from: '2028-02-20', due: '2028-03-06', why: 'the leap day is one of the 15' },
      { from: '2026-09-18', due: '2026-10-08', why: 'the 15th day lies in the National Day holiday' },
      { from: '2027-12-24', due: '2028-01-08', why: 'the year turns' },
    ],
  },
  {
    rule: 'civil-appeal-ruling',
    period: '10 days: Civil Procedure Law, article 171',
    cases: [
      { from: '2027-06-25', due: '2027-07-05', why: 'June has 30 days' },
      { from: '2028-02-19', due: '2028-02-29', why: 'ends on the leap day' },
      { from: '2026-09-27', due: '2026-10-08', why: 'the 10th day is the last of the holiday' },
      { from: '2027-12-22', due: '2028-01-01', why: 'New Year, but the arrangement of 2028 is not verified' },
    ],
  },
  {
    rule: 'civil-appeal-jurisdiction-ruling',
    period: '10 days: Civil Procedure Law, articles 157 and 171',
    cases: [
      { from: '2027-08-31', due: '2027-09-10', why: 'starts on the last day of a month' },
      { from: '2028-02-29', due: '2028-03-10', why: 'starts on the leap day' },
      { from: '2026-09-21', due: '2026-10-08', why: 'the 10th day is the first of the holiday' },
      { from: '2027-12-31', due: '2028-01-10', why: 'starts on the last day of the year' },
    ],
  },
  {
    rule: 'evidence-period-first-instance',
    period: 'at least 15 days: interpretation of the Civil Procedure Law, article 99',
    cases: [
      { from: '2027-04-30', due: '2027-05-15', why: 'starts on the last day of a month' },
      { from: '2028-02-14', due: '2028-02-29', why: 'ends on the leap day' },
      { from: '2026-09-16', due: '2026-10-08', why: 'the 15th day is the first of the holiday' },
      { from: '2027-12-17', due: '2028-01-01', why: 'the year turns' },
    ],
  },
  {
    rule: 'retrial-application',
    period: '6 months, to the corresponding day: Civil Procedure Law, article 216, and Civil Code, article 202',
    cases: [
      { from: '2027-03-31', due: '2027-09-30', why: 'September has no 31st' },
      { from: '2027-08-31', due: '2028-02-29', why: 'February ends with the leap day' },
      { from: '2026-04-03', due: '2026-10-08', why: 'the corresponding day lies in the holiday' },
      { from: '2027-07-01', due: '2028-01-01', why: 'the year turns' },
    ],
  },
  {
    rule: 'enforcement-application',
    period: '2 years from the last day for performance: Civil Procedure Law, article 250',
    cases: [
      { from: '2027-04-30', due: '2029-04-30', why: 'the corresponding day, not the month end' },
      { from: '2028-02-29', due: '2030-02-28', why: '2030 has no leap day' },
      { from: '2024-10-05', due: '2026-10-08', why: 'the corresponding day lies in the holiday' },
      { from: '2027-12-31', due: '2029-12-31', why: 'starts on the last day of the year' },
    ],
  },
  {
    rule: 'labor-arbitration-limitation',
    period: '1 year: Labour Dispute Mediation and Arbitration Law, article 27',
    cases: [
      { from: '2027-01-31', due: '2028-01-31', why: 'starts on the last day of a month' },
      { from: '2024-02-29', due: '2025-02-28', why: '2025 has no leap day' },
      { from: '2025-10-01', due: '2026-10-08', why: 'from one National Day to the next' },
      { from: '2027-12-31', due: '2028-12-31', why: 'starts on the last day of the year' },
    ],
  },
  {
    rule: 'admin-reconsideration',
    period: '60 calendar days: Administrative Reconsideration Law, articles 20 and 88',
    cases: [
      { from: '2027-03-31', due: '2027-05-30', why: '60 days are less than two months here' },
      { from: '2028-01-10', due: '2028-03-10', why: 'the leap day is one of the 60' },
      { from: '2026-08-04', due: '2026-10-08', why: 'the 60th day lies in the holiday' },
      { from: '2027-11-15', due: '2028-01-14', why: 'the year turns' },
    ],
  },
  {
    rule: 'admin-litigation',
    period: '6 months: Administrative Procedure Law, article 46',
    cases: [
      { from: '2027-05-31', due: '2027-11-30', why: 'November has no 31st' },
      { from: '2027-08-29', due: '2028-02-29', why: 'the corresponding day is the leap day' },
      { from: '2026-04-07', due: '2026-10-08', why: 'the corresponding day is the last of the holiday' },
      { from: '2027-08-15', due: '2028-02-15', why: 'the year turns' },
    ],
  },
  {
    rule: 'civil-limitation',
    period: '3 years: Civil Code, article 188',
    cases: [
      { from: '2027-08-31', due: '2030-08-31', why: 'starts on the last day of a month' },
      { from: '2024-02-29', due: '2027-02-28', why: '2027 has no leap day' },
      { from: '2023-10-02', due: '2026-10-08', why: 'the corresponding day lies in the holiday' },
      { from: '2027-12-31', due: '2030-12-31', why: 'starts on the last day of the year' },
    ],
  },
].flatMap(({ rule, period, cases }) => cases.map((oneCase) => ({ rule, period, ...oneCase })))

for (const { rule, period, from, due, why } of ruleCases) {
  test(`${rule} from ${from} is due ${due}: ${why} (${period})`, () => {
    expect(compute(rule, from).due).toBe(due)
  })
}

test('every rule of the table is among these cases', () => {
  expect(new Set(ruleCases.map(({ rule }) => rule))).toEqual(new Set(DEADLINE_RULES.map(({ id }) => id)))
})

test.each([
  { kind: '2-month', date: '2026-12-31', due: ['2027-02-28 商标答辩'], why: 'the engine counts the months of a paper' },
  {
    kind: '5-workday',
    date: '2027-07-15',
    due: ['2027-07-22 商标答辩'],
    why: 'the weekend is not counted',
  },
  { kind: '0-day', date: '2027-01-15', due: ['2027-01-15 商标答辩'], why: 'the paper names the last day' },
  { kind: '', date: '2027-01-15', due: [], why: 'no period is known' },
  {
    type: 'evidence_period_start',
    kind: '30-day',
    date: '2026-12-22',
    due: ['2027-01-21 举证期限'],
    why: 'the court gives more than the law demands',
  },
])('a period of $kind that the lawyer enters: $why', ({ type = 'own_period', kind, date, due }) => {
  const deadlines = computeDeadlines([{ type, title: '商标答辩', kind, date }])
  expect(deadlines.map((deadline) => `${deadline.due} ${deadline.ruleLabel}`)).toEqual(due)
})

test('a deadline explains itself step by step, and warns where the holidays of its year are unknown', () => {
  const [deadline] = computeDeadlines([{ type: 'judgment_served', date: '2027-11-09', basis: '送达回证' }])
  expect(deadline).toMatchObject({ rawDue: '2027-11-24', rolled: false, confidence: 'medium', basis: '送达回证' })
  expect(deadline?.explain).toEqual([
    '起算点：判决书送达之日 2027-11-09（依据：送达回证）',
    '期间：15日，开始的当日不计入，自 2027-11-10 起算（民法典第二百零一条、民事诉讼法第八十五条第二款）',
    '第 15 日为 2027-11-24',
    '期限届满日：2027-11-24',
  ])
  expect(deadline?.notes).toEqual([
    expect.stringContaining('第二百八十六条'),
    expect.stringContaining('刑事判决 10 日（刑事诉讼法第二百三十条）'),
    expect.stringContaining('本机没有该年度的放假安排'),
  ])
})

test('a roll-over names every rest day and its statute', () => {
  const deadline = compute('retrial-application', '2026-04-03')
  expect(deadline).toMatchObject({ rawDue: '2026-10-03', rolled: true, confidence: 'high' })
  expect(deadline.explain.slice(2)).toEqual([
    '按月计算取到期月的对应日，没有对应日取月末日（民法典第二百零二条）：2026-10-03',
    '2026-10-03 是国庆节，顺延至 2026-10-04',
    '2026-10-04 是法定休假日，顺延至 2026-10-05',
    '2026-10-05 是法定休假日，顺延至 2026-10-06',
    '2026-10-06 是法定休假日，顺延至 2026-10-07',
    '2026-10-07 是法定休假日，顺延至 2026-10-08',
    '依据：民事诉讼法第八十五条第三款「期间届满的最后一日是法定休假日的，以法定休假日后的第一日为期间届满的日期」',
    '期限届满日：2026-10-08',
  ])
  expect(deadline.notes.join()).not.toContain('放假安排')
})

const restDays = [
  { why: 'a Saturday with ordered work ends the roll-over', from: '2026-06-04', due: '2026-06-20', sure: 'high' },
  {
    why: 'a weekend of an unverified year may be a working day',
    from: '2026-12-16',
    due: '2027-01-02',
    sure: 'medium',
  },
  { why: 'a Sunday of an unverified year is not passed', from: '2027-11-13', due: '2027-11-28', sure: 'medium' },
]

for (const { why, from, due, sure } of restDays) {
  test(`an appeal period from ${from} is due ${due}: ${why}`, () => {
    expect(compute('civil-appeal-judgment', from)).toMatchObject({ due, confidence: sure })
  })
}

test.each([
  { basis: '举证通知书', due: '2026-03-17 一审普通程序举证期限（法定下限）' },
  { basis: '举证通知书，2026年3月30日前缴纳诉讼费', due: '2026-03-17 一审普通程序举证期限（法定下限）' },
  { basis: '举证通知书：举证期限为收到之次日起七日', due: '2026-03-09 举证期限' },
  { basis: '举证通知书：应在收到本通知书之日起十个工作日内提交证据', due: '2026-03-16 举证期限' },
  { basis: '举证期限为10个自然日', due: '2026-03-12 举证期限' },
  { basis: '小额诉讼，举证期限三日', due: '2026-03-05 举证期限' },
  { basis: '简易程序，举证期限双方协商为10日', due: '2026-03-12 举证期限' },
  { basis: '二审举证通知书，举证期限七日', due: '2026-03-09 举证期限' },
  { basis: '举证通知书，举证期限至2026年3月12日止', due: '2026-03-12 举证期限' },
  { basis: '应于2026年4月1日前提交证据', due: '2026-04-01 举证期限' },
  { basis: '证据应在2026年3月9日之前提交', due: '2026-03-09 举证期限' },
  { basis: '举证期限最后一日为2026年3月12日', due: '2026-03-12 举证期限' },
  { basis: '举证期限：3月12日', due: '2026-03-12 举证期限' },
  { basis: '举证截止时间2026年3月12日17时', due: '2026-03-12 举证期限' },
  { basis: '举证通知书，举证期3天', due: '2026-03-05 举证期限' },
  { basis: '举证通知书（3月1日签发），3月20日上午开庭', due: '2026-03-17 一审普通程序举证期限（法定下限）' },
  { basis: '应在收到本通知书次日起10日内向本院提交证据材料', due: '2026-03-12 举证期限' },
  { basis: '举证通知书：收到之日起三十日内举证', due: '2026-04-01 举证期限' },
  { basis: '举证通知书，八日内补充提供书面证据', due: '2026-03-10 举证期限' },
  { basis: '法官口头给了7天补证据', due: '2026-03-09 举证期限' },
  { basis: '法院限我们五日内把证据交齐', due: '2026-03-09 举证期限' },
  { basis: '给对方7天质证', due: '2026-03-17 一审普通程序举证期限（法定下限）' },
  { basis: '举证通知书，开庭前3日内提交证据', due: '2026-03-17 一审普通程序举证期限（法定下限）' },
  { basis: '举证通知书，七日内申请延长举证期限', due: '2026-03-17 一审普通程序举证期限（法定下限）' },
  { basis: '举证期限内申请鉴定的期限为7日', due: '2026-03-17 一审普通程序举证期限（法定下限）' },
  { basis: '七日内对原告提交的证据提出意见', due: '2026-03-17 一审普通程序举证期限（法定下限）' },
  { basis: '举证期限届满后七日内可以申请鉴定', due: '2026-03-17 一审普通程序举证期限（法定下限）' },
])('the period for evidence is a hint unless the paper tells it: $basis', ({ basis, due }) => {
  const [deadline] = computeDeadlines([{ type: 'evidence_period_start', date: '2026-03-02', basis }])
  expect(`${deadline?.due} ${deadline?.ruleLabel}`).toBe(due)
  expect(deadline?.confidence).toBe(due.endsWith('下限）') ? 'low' : 'high')
})

const interruptionCases = [
  { why: 'the last interruption counts', dates: ['2024-06-01', '2024-03-01'], due: '2027-06-01', steps: 3 },
  { why: 'its last day, a Sunday, had moved to the Monday', dates: ['2026-05-11'], due: '2029-05-11', steps: 2 },
  { why: 'a lapsed claim stays lapsed', dates: ['2026-05-12', '2027-01-01'], due: '2026-05-10', steps: 0 },
  { why: 'each period runs from the one before', dates: ['2025-05-10', '2028-05-01'], due: '2031-05-01', steps: 3 },
  { why: 'a second lapse is final too', dates: ['2025-05-10', '2028-05-11'], due: '2028-05-10', steps: 2 },
  {
    why: 'no interruption before the start or on no real day',
    dates: ['2023-05-09', '2024-02-30'],
    due: '2026-05-10',
    steps: 0,
  },
]

for (const { why, dates, due, steps } of interruptionCases) {
  test(`a limitation interrupted on ${dates.join(' and ')} ends on ${due}: ${why}`, () => {
    const interruptions = dates.map((date) => ({ date, reason: '发函催收' }))
    const [deadline] = computeDeadlines([{ type: 'claim_known', date: '2023-05-10', interruptions }])
    expect(deadline).toMatchObject({ rawDue: due, anchorDate: '2023-05-10' })
    expect(deadline?.explain.filter((step) => step.includes('中断'))).toHaveLength(steps)
  })
}

test('interruptions that are none are no interruptions', () => {
  const anchor = { type: 'claim_known', date: '2023-05-10' }
  for (const interruptions of [null, 'none', {}, [null, { date: null }]]) {
    const given = { ...anchor, interruptions } as unknown as DeadlineAnchor
    expect(computeDeadlines([given])).toEqual(computeDeadlines([anchor]))
  }
})

test('an appeal period knows no interruption', () => {
  const anchor = { type: 'judgment_served', date: '2027-11-09' }
  const interruptions = [{ date: '2027-11-12' }]
  expect(computeDeadlines([{ ...anchor, interruptions }])).toEqual(computeDeadlines([anchor]))
})

test('deadlines come by due date, those of one day in the order of the rules', () => {
  const deadlines = computeDeadlines([
    { type: 'ruling_served', date: '2027-03-10' },
    { type: 'admin_act_known', date: '2027-01-19' },
    { type: 'judgment_served', date: '2027-03-05' },
    { type: 'hearing', date: '2027-01-01' },
    { type: 'toString', date: '2027-01-01' },
    { type: 'judgment_served', date: '2027-02-30' },
  ])
  expect(deadlines.map(({ rule, due }) => `${due} ${rule}`)).toEqual([
    '2027-03-20 civil-appeal-judgment',
    '2027-03-20 civil-appeal-ruling',
    '2027-03-20 admin-reconsideration',
    '2027-07-19 admin-litigation',
  ])
})

test('the assistant gets a deadline with its article, a number for its certainty and the whole explanation', () => {
  const [deadline] = computeDeadlinesByContract([{ type: 'judgment_served', date: '2027-11-09' }])
  expect(deadline).toMatchObject({
    rule: '民事一审判决上诉期（civil-appeal-judgment）',
    due: '2027-11-24',
    lawRef: 'civil-procedure-law-0171',
    confidence: 0.9,
  })
  expect(deadline?.explain.split('\n')).toHaveLength(7)
  expect(deadline?.explain).toContain('\n注意：本机没有该年度的放假安排')
})

test('days left and reminders are counted on the calendar', () => {
  expect(daysUntil('2028-03-01', '2028-02-28')).toBe(2)
  expect([-3, 0, 7, 8].map((days) => `${deadlineTone(days)} ${deadlineDaysLabel(days)}`)).toEqual([
    'danger 已过期 3 天',
    'danger 今天届满',
    'warning 还有 7 天',
    'normal 还有 8 天',
  ])
  expect(reminderDates('2028-03-02')).toEqual(['2028-02-24', '2028-02-28', '2028-03-01', '2028-03-02'])
})

function compute(ruleId: string, date: string) {
  const type = DEADLINE_RULES.find((rule) => rule.id === ruleId)?.anchor ?? ''
  const deadline = computeDeadlines([{ type, date }]).find((candidate) => candidate.rule === ruleId)
  if (!deadline) throw new Error(`No deadline by rule ${ruleId}`)
  return deadline
}
