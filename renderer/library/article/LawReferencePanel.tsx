// The text of a cited article beside the text that cites it.

import { formatLawRefText } from '../../../shared/library/lawRefSpans'
import type { Article } from '../../../shared/library/laws'
import type { ResolvedLawRef } from '../../../shared/library/search'
import { useAnswer } from '../../base/useAnswer'
import { Actions } from '../../ui/arrangement'
import { Button } from '../../ui/Button'
import { LoadingScreen } from '../../ui/LoadingScreen'
import { ReadingColumn } from '../../ui/ReadingColumn'
import { AgeHint } from '../LawRefLink'
import styles from './LawReferencePanel.module.css'

type LawReferencePanelProps = { target: ResolvedLawRef; onClose: () => void; onOpenHere: (article: Article) => void }

export function LawReferencePanel({ target, onClose, onOpenHere }: LawReferencePanelProps) {
  const { articleId, resolvedLawTitle, displayNumber = '', presentNumber, text = '' } = target
  const { value: article, isWaiting } = useAnswer(articleId ? 'getArticle' : null, articleId ?? '')
  if (isWaiting) return <LoadingScreen />
  return (
    <section className={styles.reference}>
      <h3>{formatLawRefText(resolvedLawTitle, displayNumber)}</h3>
      {article && article.path.length > 0 && <p className={styles.path}>{article.path.join(' · ')}</p>}
      <AgeHint target={target} />
      <ReadingColumn>
        {((presentNumber === undefined && article?.text) || text || '未找到该条文。').split('\n').map((line, index) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: the lines of an article keep their places.
          <p key={index}>{line}</p>
        ))}
      </ReadingColumn>
      <Actions>
        {article && <Button onClick={() => onOpenHere(article)}>在本窗口打开</Button>}
        <Button variant="quiet" onClick={() => void kestrane.openReferenceWindow(`/article/${articleId}`)}>
          在新窗口打开
        </Button>
        <Button variant="quiet" title="关闭原文" onClick={onClose}>
          关闭
        </Button>
      </Actions>
    </section>
  )
}
