// Where an answer goes from its page: into a note, or onto the clipboard.

import type { QaAnswer } from '../../../shared/questions/lawQuestion'
import { saveAsNote } from '../../notes/saveAsNote'
import { copyText } from '../../ui/copyText'
import { toast } from '../../ui/toast'

export async function saveQaAnswerAsNote(answer: QaAnswer): Promise<void> {
  const { question, sources } = answer
  await saveAsNote({
    title: `[法库问答] ${[...question].slice(0, 40).join('')}`,
    content: [`> 提问：${question}`, '', answer.answer, ...describeBasis(answer)].join('\n'),
    tags: ['法库问答'],
    articleIds: await findCitedArticles(sources),
  })
}

export async function copyQaAnswer(answer: QaAnswer): Promise<void> {
  await copyText([answer.answer, ...describeBasis(answer)].join('\n').trim())
  toast('已复制回答')
}

/** Those that the library still has: a note can't be linked to others. */
async function findCitedArticles(sources: QaAnswer['sources']): Promise<string[]> {
  const cited = sources.filter(({ cited, kind }) => cited && kind === 'article').map(({ targetId }) => targetId)
  const articles = cited.length > 0 ? await kestrane.listArticlesByIds(cited) : []
  return articles.map(({ id }) => id)
}

function describeBasis(answer: QaAnswer): string[] {
  const cited = listCited(answer)
  return cited ? ['', `依据材料：${cited}`] : []
}

/** With the numbers by which the answer cites them: 【材料2】 is seldom the second of these. */
export function listCited({ sources }: QaAnswer): string {
  return sources.flatMap(({ ref, label, cited }) => (cited ? `【材料${ref}】${label}` : [])).join('；')
}
