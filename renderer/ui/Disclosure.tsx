import { ChevronRight } from 'lucide-react'
import { type ReactNode, type ToggleEvent, useState } from 'react'
import styles from './Disclosure.module.css'

type DisclosureProps = {
  label: ReactNode
  /** While it is open. */
  openLabel?: ReactNode
  isOpenAtFirst?: boolean
  /** It was opened or closed. */
  onToggle?: () => void
  children: ReactNode
}

/** More, for who wants to check. What it hides is drawn when it is opened. */
export function Disclosure(props: DisclosureProps) {
  const { label, openLabel = label, isOpenAtFirst = false, onToggle, children } = props
  const [isOpen, setOpen] = useState(isOpenAtFirst)
  function toggle({ currentTarget }: ToggleEvent<HTMLDetailsElement>) {
    // An element that is open from the start reports that as well.
    if (currentTarget.open !== isOpen) onToggle?.()
    setOpen(currentTarget.open)
  }
  return (
    <details className={styles.disclosure} open={isOpen} onToggle={toggle}>
      <summary>
        <ChevronRight aria-hidden="true" />
        {isOpen ? openLabel : label}
      </summary>
      {isOpen && children}
    </details>
  )
}
