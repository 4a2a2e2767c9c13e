import type { ReactNode } from 'react'
import { Link } from 'react-router'

export type NameTarget = {
  /** A page of the program, with whatever it is told beside its address. */
  to?: string
  state?: unknown
  onSelect?: () => void
}

/** The name of a row or entry: a link, a button, or plain text where it leads nowhere. */
export function NameLink({ to, state, onSelect, className, children }: NameTarget & NameLinkProps) {
  if (to !== undefined) {
    return (
      <Link to={to} state={state} className={className} onClick={onSelect}>
        {children}
      </Link>
    )
  }
  if (!onSelect) return <span className={className}>{children}</span>
  return (
    <button type="button" className={className} onClick={onSelect}>
      {children}
    </button>
  )
}
type NameLinkProps = { className?: string; children: ReactNode }
