// A quiet invitation to send feedback, for who has used the program for a while.

import { MessageSquare, X } from 'lucide-react'
import { useEffect, useState } from 'react'
import {
  NUDGE_DISMISS_SNOOZE_DAYS,
  NUDGE_OPENED_SNOOZE_DAYS,
  type NudgeState,
  parseNudgeState,
  recordNudgeUse,
  shouldShowNudge,
  snoozeNudge,
} from '../../../shared/app/feedbackNudge'
import { FEEDBACK_URL } from '../../../shared/app/links'
import { IconButton } from '../../ui/Button'
import { keepInPage } from '../../ui/pageStorage'
import styles from './AppSidebar.module.css'

const FEEDBACK_NUDGE_KEY = 'kestrane-feedback-nudge'

export function FeedbackNudge() {
  const [state, setState] = useState<NudgeState | null>(null)
  // Runs again after every unlock: a program that is only locked overnight is used on each day.
  useEffect(() => setState(countUse()), [])
  if (!state || !shouldShowNudge(state, Date.now())) return null
  const snooze = (days: number) => setState(storeState(snoozeNudge(state, Date.now(), days)))
  return (
    <div className={styles.nudge}>
      <a
        href={FEEDBACK_URL}
        target="_blank"
        rel="noreferrer"
        className={styles.row}
        onClick={() => snooze(NUDGE_OPENED_SNOOZE_DAYS)}
      >
        <MessageSquare />
        提个建议或报个问题
      </a>
      <IconButton
        icon={<X />}
        label="关闭反馈提示"
        title="关闭（21 天内不再出现）"
        isSmall
        onClick={() => snooze(NUDGE_DISMISS_SNOOZE_DAYS)}
      />
    </div>
  )
}

function countUse(): NudgeState {
  const now = Date.now()
  return storeState(recordNudgeUse(parseNudgeState(localStorage.getItem(FEEDBACK_NUDGE_KEY), now), now))
}

function storeState(state: NudgeState): NudgeState {
  keepInPage(FEEDBACK_NUDGE_KEY, JSON.stringify(state))
  return state
}
