// Deadlines that a later act may have overtaken: once the 复议决定 is there, the time for suing counts from it, and the old one of
// six months only misleads. They stay open until the lawyer closes them, since the act may be about something else.

import { findException } from './deadlineExceptions'
import { ANCHOR_LABELS, type AnchorType, type DeadlineAnchor } from './deadlineTypes'

/** Of a key date of a general kind the type, else its exception. */
type Act = { id: string; name: string; date: string }

const AWARDS = ['labor-award-suit', 'labor-final-award', 'unnamed-award']
const FINAL_JUDGMENT = 'civil-appeal-judgment-final'
const CIVIL_JUDGMENTS = [
  'judgment_served',
  'small-claim-judgment',
  'mediation-agreement',
  'civil-appeal-judgment-abroad',
  'civil-appeal-judgment-notice',
  FINAL_JUDGMENT,
]
const ADMINISTRATIVE_JUDGMENTS = ['judgment_served', 'admin-appeal-judgment', 'admin-appeal-ruling', FINAL_JUDGMENT]
const JUDGMENTS = [...CIVIL_JUDGMENTS, 'admin-appeal-judgment', 'criminal-appeal-judgment']

const SUITS_AGAINST_ACTS = [
  'admin-reconsideration',
  'admin-litigation',
  'demolition-order-suit',
  'special-penalty-suit',
  'land-ownership-suit',
]
const TRADEMARK_SUITS = ['trademark-review-suit', 'trademark-review-suit-online']

/** What was to be done in time has been done, or can't be done any more, once one of these acts is there. */
export const OVERTAKEN: readonly { rules: readonly string[]; by: readonly string[] }[] = [
  { rules: SUITS_AGAINST_ACTS, by: ['admin-suit-after-reconsideration'] },
  { rules: ['trademark-review-application', 'trademark-review-application-online'], by: TRADEMARK_SUITS },
  {
    rules: [...SUITS_AGAINST_ACTS, ...TRADEMARK_SUITS, 'admin-suit-after-reconsideration', 'patent-decision'],
    by: ADMINISTRATIVE_JUDGMENTS,
  },
  {
    rules: ['jurisdiction-objection', 'admin-jurisdiction-objection'],
    by: ['jurisdiction_ruling_served', 'small-claim-jurisdiction-ruling'],
  },
  {
    rules: [
      'civil-answer',
      'civil-answer-abroad',
      'admin-answer',
      'jurisdiction-objection',
      'admin-jurisdiction-objection',
      'evidence-period-first-instance',
      'small-claim-evidence',
      'civil-appeal-jurisdiction-ruling',
    ],
    by: JUDGMENTS,
  },
  { rules: ['freeze-renewal', 'pre-suit-preservation'], by: ['preservation-lifted'] },
  { rules: ['labor-arbitration-answer'], by: AWARDS },
  { rules: ['commercial-arbitration-answer'], by: ['commercial-award-revocation'] },
  { rules: ['labor-arbitration-limitation'], by: [...AWARDS, ...CIVIL_JUDGMENTS] },
  {
    rules: [
      'labor-award-suit',
      'civil-limitation',
      'insurance-limitation',
      'life-insurance-limitation',
      'sea-cargo-limitation',
      'ship-limitation',
      'general-average-limitation',
      'auction-defect-limitation',
      'product-defect-limitation',
      'air-transport-limitation',
    ],
    by: CIVIL_JUDGMENTS,
  },
  {
    rules: [
      'civil-appeal-judgment',
      'civil-appeal-judgment-abroad',
      'civil-appeal-judgment-notice',
      'admin-appeal-judgment',
      'criminal-appeal-judgment',
      'appeal-answer',
      'second-instance-evidence',
    ],
    by: [FINAL_JUDGMENT],
  },
]

/** The acts of a case, from its key dates. */
export function listActs(keyDates: readonly DeadlineAnchor[]): Act[] {
  return keyDates.map((keyDate) => {
    const { type, date } = keyDate
    const { exception } = findException(keyDate)
    return { id: exception?.id ?? type, name: exception?.name || ANCHOR_LABELS[type as AnchorType], date }
  })
}

/** What to say on a deadline that runs from `startDate`; empty while no later act has overtaken it. Of one day the acts are two
 *  matters. */
export function describeOvertaking(rule: string, startDate: string, acts: readonly Act[], today: string): string {
  const overtaking = OVERTAKEN.filter(({ rules }) => rules.includes(rule)).flatMap(({ by }) => by)
  const act = acts.find(({ id, date }) => overtaking.includes(id) && startDate < date && date <= today)
  if (!act) return ''
  return `已有「${act.name}」（${act.date}）：如果是同一件事，这条期限已被取代，可以标记为已完成。`
}
