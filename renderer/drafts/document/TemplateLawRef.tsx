import { type DraftLawRef, lawRefText } from '../../../shared/drafts/draftTemplate'
import { extractLawRefs } from '../../../shared/library/lawRefSpans'
import { LawRefText } from '../../library/LawRefText'
import { useLawRef } from '../../library/lawRefs'

/** On what a template rests. It is a link once the library's article is the one that is meant. */
export function TemplateLawRef({ lawRef }: { lawRef: DraftLawRef }) {
  const text = lawRefText(lawRef)
  const article = useLawRef(lawRef.lawTitle, extractLawRefs(text)[0]?.articleNumber)
  return lawRef.mentions && article?.text?.includes(lawRef.mentions) ? <LawRefText text={text} /> : text
}
