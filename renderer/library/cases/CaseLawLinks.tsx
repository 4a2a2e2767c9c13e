// The articles that a case is known to cite.

import { Link } from 'react-router'
import type { CaseArticleLink } from '../../../shared/corpus/cases'
import { extractLawRefs, formatLawRefText, type LawRefSpan } from '../../../shared/library/lawRefSpans'
import { LawRefLink } from '../LawRefLink'
import { useLawRef } from '../lawRefs'
import { shortLawTitle } from '../shortLawTitle'
import styles from './cases.module.css'

type CaseLawLinksProps = { links: readonly CaseArticleLink[]; writtenOn: string }

export function CaseLawLinks({ links, writtenOn }: CaseLawLinksProps) {
  return (
    <ul className={styles.links}>
      {links.map((link) => (
        <li key={link.articleId}>
          <CaseLawLinkChip {...link} writtenOn={writtenOn} />
        </li>
      ))}
    </ul>
  )
}

/** Some titles can't be cited: too long, or with marks of their own. */
export function CaseLawLinkChip({ writtenOn, ...link }: CaseArticleLink & { writtenOn: string }) {
  const [citation] = extractLawRefs(formatLawRefText(link.lawTitle, link.displayNumber))
  return citation ? <CitedArticle {...{ link, citation, writtenOn }} /> : <PlainLink link={link} />
}

/** With the card of the article's text, if the citation leads to this very article: another law may have the same title. */
type CitedArticleProps = { link: CaseArticleLink; citation: LawRefSpan; writtenOn: string }

function CitedArticle({ link, citation, writtenOn }: CitedArticleProps) {
  const target = useLawRef(citation.lawTitle, citation.articleNumber, writtenOn)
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
