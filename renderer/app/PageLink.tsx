import { Link, type LinkProps } from 'react-router'
import { hasPage } from '../base/pagePaths'

/** A link to a page of the program. Its content stands there as plain text while that page doesn't exist. */
export function PageLink({ to, state, ...attributes }: LinkProps & { to: string }) {
  if (hasPage(to)) return <Link to={to} state={state} {...attributes} />
  const { className, title, children } = attributes
  return (
    <div className={className} title={title}>
      {children}
    </div>
  )
}
