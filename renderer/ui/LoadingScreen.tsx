// What a page shows until its first data is here.

import { LoaderCircle } from 'lucide-react'
import styles from './LoadingScreen.module.css'

export function LoadingScreen() {
  return (
    <div className={styles.screen}>
      <Spinner />
      <p>正在载入Kestrane…</p>
    </div>
  )
}

/** As large as an icon. The text beside it says what is going on. */
export function Spinner() {
  return <LoaderCircle className={styles.spinner} aria-hidden="true" />
}
