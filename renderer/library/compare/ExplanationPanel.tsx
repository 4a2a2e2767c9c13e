import { Copy, NotebookPen, Square, X } from 'lucide-react'
import { clipText } from '../../../shared/base/clipText'
import type { ResolvedLawRef } from '../../../shared/library/search'
import { saveAsNote } from '../../notes/saveAsNote'
import { Hint } from '../../ui/arrangement'
import { IconButton } from '../../ui/Button'
import { copyText } from '../../ui/copyText'
import { MarkdownView } from '../../ui/MarkdownView'
import { useAction } from '../../ui/useAction'
import { MarkdownWithLawRefs } from '../LawRefText'
import type { Explanation } from './useExplanation'
import styles from './compare.module.css'

type ExplanationPanelProps = {
  explanation: Explanation
  onStop: () => void
  onClose: () => void
  onOpenTarget: (target: ResolvedLawRef) => void
}

export function ExplanationPanel({ explanation, onStop, onClose, onOpenTarget }: ExplanationPanelProps) {
  const { pairLabel, text, isGenerating, notice } = explanation
  const [save] = useAction(() => saveExplanation(explanation), '笔记没有保存，请再试一次')
  return (
    <section aria-label="差异解读" className={styles.explanation}>
      <header>
        <h2>
          AI 解读 · {pairLabel}
          {isGenerating && ' · 生成中…'}
        </h2>
        {isGenerating ? (
          <IconButton icon={<Square />} label="停止" isSmall onClick={onStop} />
        ) : (
          <>
            <IconButton icon={<Copy />} label="复制" isSmall onClick={() => void copyText(text.trim(), '已复制')} />
            <IconButton icon={<NotebookPen />} label="存为笔记" isSmall onClick={() => void save()} />
          </>
        )}
        <IconButton icon={<X />} label="关闭" isSmall onClick={onClose} />
      </header>
      <div>
        {!text && <p>...</p>}
        {text && isGenerating && <MarkdownView text={text} isStreaming />}
        {text && !isGenerating && (
          <>
            <MarkdownWithLawRefs text={text} isBlue onOpenTarget={onOpenTarget} />
            {notice && <Hint>{notice}</Hint>}
            <Hint>AI 解读仅供参考，请以条文原文为准。</Hint>
          </>
        )}
      </div>
    </section>
  )
}

const LABEL_CHARS_IN_TITLE = 50

async function saveExplanation({ pairLabel, text, articleIds }: Explanation): Promise<void> {
  const words = text.trim()
  if (!words) return
  await saveAsNote({
    title: `[对照解读] ${clipText(pairLabel, LABEL_CHARS_IN_TITLE, '')}`,
    content: `> 对照：${pairLabel}\n\n${words}`,
    tags: ['对照解读'],
    articleIds,
  })
}
