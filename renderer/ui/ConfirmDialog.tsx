// The question before every step that can't be taken back. Any code asks it by `confirmDialog`; the frame shows it.

import { useEffect, useRef } from 'react'
import { createStore, useStore } from 'zustand'
import { Button } from './Button'
import { useLayer } from './layers'
import { Backdrop } from './Modal'
import styles from './ConfirmDialog.module.css'

type ConfirmRequest = { message: string; deed: string; resolve: (isConfirmed: boolean) => void }

/** The questions that the mounted host has yet to ask; null while none is mounted. */
const confirmHostSlot = createStore<ConfirmRequest[] | null>(() => null)

/** True when the user confirms. `message` says what goes and what stays, `deed` is the word on the button. */
export async function confirmDialog(message: string, deed = '确认'): Promise<boolean> {
  const waiting = confirmHostSlot.getState()
  if (!waiting) return window.confirm(message)
  return new Promise((resolve) => confirmHostSlot.setState([...waiting, { message, deed, resolve }], true))
}

/** Mounted once a window. Questions that come together are asked one after the other. */
export function ConfirmDialogHost() {
  const request = useStore(confirmHostSlot)?.at(0)

  useEffect(() => {
    confirmHostSlot.setState([], true)
    return () => {
      const unanswered = confirmHostSlot.getState() ?? []
      confirmHostSlot.setState(null, true)
      // A lock took the dialog away: whoever asked must not wait for ever.
      for (const { resolve } of unanswered) resolve(false)
    }
  }, [])

  function answer(isConfirmed: boolean) {
    confirmHostSlot.setState((waiting) => waiting?.slice(1) ?? null, true)
    request?.resolve(isConfirmed)
  }
  return request && <ConfirmDialog request={request} onAnswer={answer} />
}

type ConfirmDialogProps = { request: ConfirmRequest; onAnswer: (isConfirmed: boolean) => void }

function ConfirmDialog({ request, onAnswer }: ConfirmDialogProps) {
  const box = useRef<HTMLDivElement>(null)
  const cancel = useRef<HTMLButtonElement>(null)
  useLayer('question', box, () => onAnswer(false))
  // biome-ignore lint/correctness/useExhaustiveDependencies: the next question starts on the harmless answer again.
  useEffect(() => cancel.current?.focus(), [request])

  return (
    <Backdrop onClick={() => onAnswer(false)}>
      <div
        ref={box}
        role="alertdialog"
        aria-modal="true"
        aria-label="确认操作"
        aria-describedby="confirm-message"
        className={styles.box}
      >
        <p id="confirm-message">{request.message}</p>
        <div className={styles.answers}>
          <Button ref={cancel} onClick={() => onAnswer(false)}>
            取消
          </Button>
          {/* The second click of a double click was meant for what stood here before. */}
          <Button variant="danger" onClick={({ detail }) => detail < 2 && onAnswer(true)}>
            {request.deed}
          </Button>
        </div>
      </div>
    </Backdrop>
  )
}
