// What a page shows until its first data is here, or in place of it when it couldn't be read.

import { LoaderCircle } from 'lucide-react'
import { errorMessage } from './errorMessage'
import styles from './LoadingScreen.module.css'

/** `error` is the failure of the first reading, if there is one. */
export function LoadingScreen({ error, label = '正在载入Kestrane…' }: { error?: unknown; label?: string }) {
  if (error) {
    return (
      <p role="alert" className={styles.screen}>
        {errorMessage(error, '数据没有读出来，请稍后再试。')}
      </p>
    )
  }
  return (
    <div className={styles.screen}>
      <Spinner />
      <p>{label}</p>
    </div>
  )
}

/** As large as an icon. The text beside it says what is going on. */
export function Spinner() {
  return <LoaderCircle className={styles.spinner} aria-hidden="true" />
}
