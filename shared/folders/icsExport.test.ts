import ICAL from 'ical.js'
import { expect, test } from 'vitest'
import type { FolderEvent } from './folders'
import { buildFolderIcs, icsDeadlinesFromEvents } from './icsExport'

const now = new Date('2026-11-20T08:15:30.123Z')

test('a deadline becomes an all-day event with four alarms, and its description carries the whole basis', () => {
  const calendar = readCalendar(buildFolderIcs({ folderName: '王某诉鼎川', deadlines: stored({}), now }))
  expect(calendar).toEqual([
    'BEGIN:VCALENDAR',
    'VERSION:2.0',
    'PRODID:-//Kestrane//Case Deadlines//CN',
    'CALSCALE:GREGORIAN',
    'METHOD:PUBLISH',
    'X-WR-CALNAME:王某诉鼎川 期限',
    'BEGIN:VEVENT',
    expect.stringMatching(/^UID:event-1@\S+$/),
    'DTSTAMP:20261120T081530Z',
    'DTSTART;VALUE=DATE:20261231',
    'DTEND;VALUE=DATE:20270101',
    'SUMMARY:民事一审判决上诉期届满（2026-12-16 送达回证） · 王某诉鼎川',
    [
      'DESCRIPTION:案件：王某诉鼎川',
      '规则：民事一审判决上诉期',
      '起算：2026-12-16（送达回证）',
      '依据：中华人民共和国民事诉讼法第一百七十一条第1款',
      '原文：当事人不服地方人民法院第一审判决的，有权在判决书送达之日起十五日内向上一级人民法院提起上诉。',
      '期限最后一日若为法定休假日可顺延，以法院通知为准。',
      '· 起算点：判决书送达之日 2026-12-16（依据：送达回证）',
      '· 期限届满日：2026-12-31',
      '由Kestrane按法条推算，请以法院通知为准。',
    ].join('\\n'),
    'TRANSP:OPAQUE',
    'CATEGORIES:法律期限',
    ...alarm('民事一审判决上诉期还有 7 天', '-P7D'),
    ...alarm('民事一审判决上诉期还有 3 天', '-P3D'),
    ...alarm('民事一审判决上诉期还有 1 天', '-P1D'),
    ...alarm('今天是民事一审判决上诉期最后一日', 'PT0S'),
    'END:VEVENT',
    'END:VCALENDAR',
  ])
})

test('a calendar program reads the file and wakes the lawyer on each reminder day', () => {
  const folderName = '王某诉鼎川，买卖合同纠纷;一审,' // Long enough for a line to fold.
  const calendar = new ICAL.Component(ICAL.parse(buildFolderIcs({ folderName, deadlines: stored({}), now })))
  const component = calendar.getFirstSubcomponent('vevent') ?? undefined
  const event = new ICAL.Event(component)
  expect(event.summary).toBe(`民事一审判决上诉期届满（2026-12-16 送达回证） · ${folderName}`)
  expect([event.startDate.toString(), event.endDate.toString()]).toEqual(['2026-12-31', '2027-01-01'])
  expect(event.description).toContain('依据：中华人民共和国民事诉讼法第一百七十一条第1款\n')
  const alarms = component?.getAllSubcomponents('valarm') ?? []
  expect(alarms.map((alarm) => String(alarm.getFirstPropertyValue('trigger')))).toEqual([
    '-P7D',
    '-P3D',
    '-P1D',
    'PT0S',
  ])
})

test.each<[name: string, change: Partial<FolderEvent>]>([
  ['（2026-12-16 判决书送达）', { basis: '' }],
  ['（2026年12月16日签收）', { basis: '2026年12月16日签收' }],
  ['（2026-12-16 送达回证，可能已被取代）', { overtaken: '后来已有「二审判决」' }],
  ['', { isNamedDay: true, basis: '' }],
])('an entry names its act: %s', (name, change) => {
  const lines = readCalendar(buildFolderIcs({ folderName: '案', deadlines: stored(change), now }))
  expect(lines).toContain(`SUMMARY:民事一审判决上诉期届满${name} · 案`)
})

test('a name that says itself that the term ends does so once', () => {
  const lines = readCalendar(
    buildFolderIcs({ folderName: '案', deadlines: stored({ title: '举证期限届满', basis: '' }), now }),
  )
  expect(lines.find((line) => line.startsWith('SUMMARY:'))).toMatch(/^SUMMARY:举证期限届满(?!届满)/)
})

test('a deadline moved to the last day of the calendar leaves the file readable', () => {
  const deadlines = stored({ date: '9999-12-31' })
  const calendar = new ICAL.Component(ICAL.parse(buildFolderIcs({ folderName: '案件', deadlines, now })))
  const event = new ICAL.Event(calendar.getFirstSubcomponent('vevent') ?? undefined)
  expect(event.startDate.toString()).toBe('9999-12-31')
})

test('the marks of the format are masked in names', () => {
  const folderName = '甲,乙;丙\\丁\r\n戊'
  const calendar = readCalendar(buildFolderIcs({ folderName, deadlines: [], now }))
  expect(calendar).toContain(String.raw`X-WR-CALNAME:甲\,乙\;丙\\丁\n戊 期限`)
})

const confidences = [
  { confidence: 'low', caution: ['该期限由法院指定，这里是法定下限提示，以法院通知为准。'] },
  { confidence: 'medium', caution: ['期限最后一日若为法定休假日可顺延，以法院通知为准。'] },
  { confidence: '', caution: ['期限最后一日若为法定休假日可顺延，以法院通知为准。'] },
  { confidence: 'high', caution: [] },
] as const

for (const { confidence, caution } of confidences) {
  test(`the caution of a deadline with confidence "${confidence}"`, () => {
    const deadlines = stored({ confidence, explain: [] })
    const calendar = readCalendar(buildFolderIcs({ folderName: '案件', deadlines, now }))
    const description = calendar.find((line) => line.startsWith('DESCRIPTION:案件'))
    // Between the quoted law and the closing sentence.
    expect(description?.split('\\n').slice(5, -1)).toEqual(caution)
  })
}

test('a line is folded past 75 octets, never within a character', () => {
  const nameLine = (folderName: string) => {
    const text = buildFolderIcs({ folderName, deadlines: [], now })
    return text.slice(text.indexOf('X-WR'), text.indexOf('\r\nEND:'))
  }
  // "X-WR-CALNAME:" and " 期限" take 20 octets.
  expect(nameLine('a'.repeat(55))).toBe(`X-WR-CALNAME:${'a'.repeat(55)} 期限`)
  expect(nameLine('a'.repeat(56))).toBe(`X-WR-CALNAME:${'a'.repeat(56)} 期\r\n 限`)
  expect(nameLine('𠮷'.repeat(40)).split('\r\n ')).toEqual([
    `X-WR-CALNAME:${'𠮷'.repeat(15)}`,
    '𠮷'.repeat(18),
    `${'𠮷'.repeat(7)} 期限`,
  ])
})

test.each<[origin: string, change: Partial<FolderEvent>]>([
  ['由Kestrane按法条推算，请以法院通知为准。', {}],
  ['由Kestrane按律师填写的期间推算。', { rule: 'own_period', confidence: 'high', lawRef: '', lawQuote: '' }],
  ['日期由律师指定，请以法院通知为准。', { isUserEdited: true, confidence: 'low' }],
  ['日期由律师填写。', { rule: 'own_period', isNamedDay: true, confidence: 'high', date: '2026-12-26' }],
])('an entry tells where its day comes from: %s', (origin, change) => {
  const text = readCalendar(buildFolderIcs({ folderName: '案', deadlines: stored(change), now })).join('\n')
  expect(text).toContain(`\\n${origin}`)
  expect(text).not.toContain('法定下限')
  expect(text.includes('法院通知')).toBe(origin.includes('法院通知'))
})

function stored(change: Partial<FolderEvent>) {
  return icsDeadlinesFromEvents([
    {
      id: 'event-1',
      kind: 'deadline',
      anchorId: 'event-0',
      anchorType: '',
      date: '2026-12-31',
      title: '民事一审判决上诉期',
      basis: '送达回证',
      rule: 'civil-appeal-judgment',
      lawRef: '中华人民共和国民事诉讼法第一百七十一条第1款',
      lawArticleId: 'civil-procedure-law-0171',
      lawQuote: '当事人不服地方人民法院第一审判决的，有权在判决书送达之日起十五日内向上一级人民法院提起上诉。',
      confidence: 'medium',
      interruptions: '',
      explain: ['起算点：判决书送达之日 2026-12-16（依据：送达回证）', '期限届满日：2026-12-31'],
      remindAt: [],
      status: 'open',
      isUserEdited: false,
      startDate: '2026-12-16',
      isNamedDay: false,
      overtaken: '',
      daysLeft: 41,
      ...change,
    },
  ])
}

function alarm(text: string, trigger: string): string[] {
  return ['BEGIN:VALARM', 'ACTION:DISPLAY', `DESCRIPTION:${text}`, `TRIGGER:${trigger}`, 'END:VALARM']
}

/** Checks the file's form as a calendar reader does, and joins the folded lines. */
function readCalendar(text: string): string[] {
  const lines = text.split('\r\n')
  expect(lines.pop(), 'the last line ends too').toBe('')
  for (const line of lines) {
    expect(Buffer.byteLength(line)).toBeLessThanOrEqual(75)
    expect(line).not.toMatch(/[\r\n]|^$/)
  }
  return lines.join('\n').replaceAll('\n ', '').split('\n')
}
