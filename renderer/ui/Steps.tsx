import { Check, Circle, Hand, X } from 'lucide-react'
import type { ReactNode } from 'react'
import { toneClass } from './arrangement'
import { Spinner } from './LoadingScreen'
import styles from './Steps.module.css'

/** `asking`: waits for the user. */
export type StepState = 'waiting' | 'running' | 'asking' | 'done' | 'failed'
export type Step = { id: string; state: StepState; title: ReactNode; result?: ReactNode }

/** What a task that runs by itself has done so far. */
export function Steps({ steps }: { steps: readonly Step[] }) {
  return (
    <ol className={styles.steps}>
      {steps.map(({ id, state, title, result }) => (
        <li key={id}>
          {ICONS[state]}
          <b>{title}</b>
          {result && <p>{result}</p>}
        </li>
      ))}
    </ol>
  )
}

const ICONS: Record<StepState, ReactNode> = {
  waiting: <Circle aria-label="等待" className={toneClass('quiet')} />,
  running: <Spinner />,
  asking: <Hand aria-label="等待你确认" />,
  done: <Check aria-label="已完成" className={toneClass('success')} />,
  failed: <X aria-label="没有完成" className={toneClass('danger')} />,
}
