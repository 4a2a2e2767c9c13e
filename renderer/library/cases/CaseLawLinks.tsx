// The articles that a case is known to cite.

import { Link } from 'react-router'
import type { CaseArticleLink } from '../../../shared/corpus/cases'
import { extractLawRefs, formatLawRefText, type LawRefSpan } from '../../../shared/library/lawRefSpans'
import { LawRefLink } from '../LawRefLink'
import { useLawRef } from '../lawRefs'
import { shortLawTitle } from '../shortLawTitle'
import styles from './cases.module.css'

export function CaseLawLinks({ links }: { links: readonly CaseArticleLink[] }) {
  return (
    <ul className={styles.links}>
      {links.map((link) => (
        <li key={link.articleId}>
          <CaseLawLinkChip {...link} />
        </li>
      ))}
    </ul>
  )
}

/** Some titles can't be cited: too long, or with marks of their own. */
export function CaseLawLinkChip(link: CaseArticleLink) {
  const [citation] = extractLawRefs(formatLawRefText(link.lawTitle, link.displayNumber))
  return citation ? <CitedArticle link={link} citation={citation} /> : <PlainLink link={link} />
}

/** With the card of the article's text, if the citation leads to this very article: another law may have the same title. */
function CitedArticle({ link, citation }: { link: CaseArticleLink; citation: LawRefSpan }) {
  const target = useLawRef(citation.lawTitle, citation.articleNumber)
  if (!target?.text || target.articleId !== link.articleId) return <PlainLink link={link} />
  return <LawRefLink target={target}>{describeLink(link)}</LawRefLink>
}

function PlainLink({ link }: { link: CaseArticleLink }) {
  return (
    <Link to={`/article/${link.articleId}`} title={`${link.lawTitle} ${link.displayNumber}`}>
      {describeLink(link)}
    </Link>
  )
}

function describeLink({ lawTitle, displayNumber }: CaseArticleLink): string {
  return `${shortLawTitle(lawTitle)} ${displayNumber}`
}
