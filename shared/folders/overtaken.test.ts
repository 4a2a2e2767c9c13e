// Which deadlines a later act takes over, and which go on.

import { expect, test } from 'vitest'
import { ALL_RULES, computeDeadlines } from './deadlines'
import { ANCHOR_LABELS, type DeadlineAnchor } from './deadlineTypes'
import { DEADLINE_EXCEPTIONS } from './exceptionalPeriods'
import { describeOvertaking, listActs, OVERTAKEN } from './overtaken'

/**
 * Checks the table of overtaken deadlines against the real engine: key dates go through
 * `computeDeadlines` for the deadlines and through `listActs` for the acts, and
 * `describeOvertaking` is asked of each pair. The cases fix which rules a later act closes and
 * which it leaves open. Two further tests guard the ids in the table and the day from which an act
 * counts.
 */
const act = (type: string, date: string, basis = '') => ({ type, date, basis })

/** Of the deadlines that the key dates start, in the order of their days. */
function listOvertaken(...keyDates: DeadlineAnchor[]): string[] {
  // The same key dates serve twice, as the start of deadlines and as the acts that may overtake
  // them.
  const acts = listActs(keyDates)
  // An empty description is falsy, so the filter keeps only overtaken deadlines. The fixed today
  // lies after every date in the cases, so that no act is left out as still to come.
  return computeDeadlines(keyDates)
    .filter(({ rule, anchorDate }) => describeOvertaking(rule, anchorDate, acts, '2027-12-31'))
    .map(({ rule, anchorDate }) => `${anchorDate} ${rule}`)
}

/**
 * Both have the type `admin_act_known`. Only the words of the basis make the second one an
 * exception with an id of its own, and by that id the table finds it.
 */
const decision = act('admin_act_known', '2026-09-01', '房屋征收补偿决定')
const reconsidered = act('admin_act_known', '2026-12-22', '行政复议决定书')

// The expected lists are in the order in which the deadlines end, not in which they start: the
// limitation from 2025-03-01 stands last, after two periods that began in 2026. Papers of one day
// overtake nothing, since the act's date must be strictly later than the start.
test.each([
  {
    why: 'after a 复议决定 the time for suing counts from it',
    keyDates: [decision, reconsidered],
    overtaken: ['2026-09-01 admin-reconsideration', '2026-09-01 admin-litigation'],
  },
  {
    why: 'of one day the papers are two matters',
    keyDates: [{ ...decision, date: '2026-12-22' }, reconsidered],
    overtaken: [],
  },
  { why: 'a later order is another act', keyDates: [decision, { ...decision, date: '2026-12-01' }], overtaken: [] },
  {
    why: 'a fine is to be paid all the same',
    keyDates: [act('admin_act_known', '2026-09-01', '罚款2万元的处罚决定'), reconsidered],
    overtaken: ['2026-09-01 admin-reconsideration', '2026-09-01 admin-litigation'],
  },
  {
    why: 'a judgment ends the answer and the limitation, not its own appeal',
    keyDates: [
      act('claim_known', '2025-03-01'),
      act('complaint_served', '2026-05-01'),
      act('judgment_served', '2026-12-01'),
    ],
    overtaken: ['2026-05-01 civil-answer', '2026-05-01 jurisdiction-objection', '2025-03-01 civil-limitation'],
  },
  {
    why: 'a judgment of the second instance ends the appeal, and a retrial is still open',
    keyDates: [act('judgment_served', '2026-05-01'), act('judgment_served', '2026-12-01', '二审判决书')],
    overtaken: ['2026-05-01 civil-appeal-judgment'],
  },
  {
    why: 'an award ends the time for arbitration, and starts that for suing',
    keyDates: [act('labor_right_known', '2026-05-01'), act('judgment_served', '2026-12-01', '劳动仲裁裁决书')],
    overtaken: ['2026-05-01 labor-arbitration-limitation'],
  },
  {
    why: 'what is no longer frozen needs no renewal',
    keyDates: [act('ruling_served', '2026-05-01', '财产保全裁定'), act('ruling_served', '2026-12-01', '裁定解除查封')],
    overtaken: ['2026-05-01 freeze-renewal'],
  },
])('$why', ({ keyDates, overtaken }) => {
  expect(listOvertaken(...keyDates)).toEqual(overtaken)
})

// The table holds plain strings, so a misspelt id would compile and simply never match.
test('the table speaks of rules and acts that there are', () => {
  const rules = ALL_RULES.map(({ id }) => id)
  // An act is known by its exception's id or else by its type, so both kinds may stand in `by`.
  const acts = [...Object.keys(ANCHOR_LABELS), ...DEADLINE_EXCEPTIONS.map(({ id }) => id)]
  // Comparing the unknown ids with an empty list, rather than counting them, makes a failure name
  // them.
  expect(OVERTAKEN.flatMap((row) => row.rules).filter((id) => !rules.includes(id))).toEqual([])
  expect(OVERTAKEN.flatMap((row) => row.by).filter((id) => !acts.includes(id))).toEqual([])
})

test('an act overtakes nothing before its day', () => {
  const acts = listActs([reconsidered])
  // On the day before the act the text is empty; on the day itself it is there, since `date <=
  // today` includes it.
  expect(describeOvertaking('admin-litigation', '2026-09-01', acts, '2026-12-21')).toBe('')
  expect(describeOvertaking('admin-litigation', '2026-09-01', acts, '2026-12-22')).toContain(
    '「行政复议决定」（2026-12-22）',
  )
})
