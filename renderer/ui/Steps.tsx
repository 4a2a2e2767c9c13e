import { Check, Circle, Hand, Minus, X } from 'lucide-react'
import type { ReactNode } from 'react'
import { toneClass } from './arrangement'
import { Spinner } from './LoadingScreen'
import styles from './Steps.module.css'

/** `asking`: waits for the user. `ended`: nothing came of it, and nothing is wrong. */
export type StepState = 'waiting' | 'running' | 'asking' | 'done' | 'ended' | 'failed'
export type Step = { id: string; state: StepState; title: ReactNode; result?: ReactNode }

/** What a task that runs by itself has done so far. */
export function Steps({ steps }: { steps: readonly Step[] }) {
  return (
    <ol className={styles.steps}>
      {steps.map(({ id, state, title, result }) => (
        <li key={id}>
          {ICONS[state]}
          <b>{title}</b>
          {result && <div>{result}</div>}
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
  ended: <Minus aria-label="没有完成" className={toneClass('quiet')} />,
  failed: <X aria-label="没有完成" className={toneClass('danger')} />,
}
