import { Link } from 'react-router'
import { hasPage } from '../../base/pagePaths'

/** The link at the end of a panel's heading. It appears with its page. */
export function PanelLink({ to, children }: { to: string; children: string }) {
  return hasPage(to) && <Link to={to}>{children}</Link>
}
