import { archivedLabel } from '../../shared/library/lawStatus'
import { Badge } from '../ui/Badge'
import { lawStatusTone } from './lawStatus'

/** Stands beside the name of an article or law that is no longer in force, and nowhere else. */
export function ArchivedBadge({ status }: { status: string | undefined }) {
  const label = archivedLabel(status)
  return label && <Badge tone={lawStatusTone(status)}>{label}</Badge>
}
