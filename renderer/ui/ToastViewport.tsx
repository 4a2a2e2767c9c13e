// Where the notices of `toast` appear, and the words of `say` are heard. The frame mounts it once, and it stays there empty:
// screen readers tell only what comes into a place that they know.

import { Check, CircleAlert, X } from 'lucide-react'
import { type Toast, useAppStore } from '../base/store'
import { Button, IconButton } from './Button'
import { classNames } from './classNames'
import styles from './ToastViewport.module.css'

export function ToastViewport() {
  const toasts = useAppStore((state) => state.toasts)
  const said = useAppStore((state) => state.said)
  return (
    <div role="status" aria-atomic="false" className={styles.viewport}>
      <span className={styles.said}>{said}</span>
      {toasts.map((toast) => (
        <ToastCard key={toast.id} toast={toast} />
      ))}
    </div>
  )
}

function ToastCard({ toast: { id, message, tone, action } }: { toast: Toast }) {
  const dismissToast = useAppStore((state) => state.dismissToast)
  function runAction() {
    dismissToast(id)
    action?.onAction()
  }
  return (
    <div className={classNames(styles.toast, styles[tone])}>
      {tone === 'success' && <Check />}
      {tone === 'danger' && <CircleAlert />}
      <p>{message}</p>
      {action && (
        <Button variant="quiet" isSmall className={styles.action} onClick={runAction}>
          {action.label}
        </Button>
      )}
      <IconButton icon={<X />} label="关闭提示" isSmall onClick={() => dismissToast(id)} />
    </div>
  )
}
