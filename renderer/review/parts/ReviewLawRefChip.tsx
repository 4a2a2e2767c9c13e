import { useNavigate } from 'react-router'
import { splitLawRefSegments } from '../../../shared/library/lawRefSpans'
import type { ReviewLawRef } from '../../../shared/review/report'
import { describeCitationFault } from '../../../shared/review/reviewStatistics'
import { LawRefLink } from '../../library/LawRefLink'
import { useLawRef } from '../../library/lawRefs'
import { toneClass } from '../../ui/arrangement'
import { Button } from '../../ui/Button'

/** A citation of a finding. One that the library can't vouch for says so. */
export function ReviewLawRefChip({ lawRef }: { lawRef: ReviewLawRef }) {
  const { lawTitle, displayNumber, articleId } = lawRef
  const fault = describeCitationFault(lawRef)
  const label = `《${lawTitle.replace('中华人民共和国', '')}》${displayNumber}${fault ? ` · ${fault}` : ''}`
  if (articleId) return <VerifiedRef label={label} lawRef={lawRef} articleId={articleId} />
  return (
    <span className={toneClass('quiet')} title="该引用未能在本地法库核实，请人工确认">
      {label}
    </span>
  )
}

type VerifiedRefProps = { label: string; lawRef: ReviewLawRef; articleId: string }

function VerifiedRef({ label, lawRef: { lawTitle, displayNumber }, articleId }: VerifiedRefProps) {
  const navigate = useNavigate()
  const [cited] = splitLawRefSegments(`《${lawTitle}》${displayNumber}`)
  const target = useLawRef(lawTitle, cited?.kind === 'ref' ? cited.articleNumber : undefined)
  if (target?.articleId === articleId) {
    return (
      <LawRefLink target={target} isBlue>
        {label}
      </LawRefLink>
    )
  }
  return (
    <Button variant="quiet" isSmall title="点击查看法条原文" onClick={() => navigate(`/article/${articleId}`)}>
      {label}
    </Button>
  )
}
