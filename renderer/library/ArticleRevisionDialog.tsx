// Edits the text of one article, with its earlier versions at hand.

import { useDeferredValue, useState } from 'react'
import type { Article, ArticleVersion } from '../../shared/library/laws'
import { useTyped } from '../base/typedTexts'
import { useAnswer } from '../base/useAnswer'
import { Hint } from '../ui/arrangement'
import { Button } from '../ui/Button'
import { confirmDialog } from '../ui/ConfirmDialog'
import { DiffLegend, InlineDiff } from '../ui/InlineDiff'
import { LoadingScreen } from '../ui/LoadingScreen'
import { formatLocalTime } from '../ui/localTime'
import { Modal } from '../ui/Modal'
import { Row, Rows } from '../ui/Rows'
import { toast } from '../ui/toast'
import { useAction } from '../ui/useAction'
import { describeAttached } from './describeAttached'
import styles from './ArticleRevisionDialog.module.css'

type ArticleRevisionDialogProps = {
  article: Article
  onClose: () => void
  onChanged: () => void
  onDeleted: () => void
}

/** Starts from the stored text: what a page shows may be older. */
export function ArticleRevisionDialog(props: ArticleRevisionDialogProps) {
  const { article, onClose } = props
  const { value: stored, error } = useAnswer('getArticle', article.id)
  const title = `修订 ${article.lawTitle} ${article.displayNumber}`
  if (stored) return <RevisionForm {...props} article={stored} title={title} />
  return (
    <Modal title={title} width={640} onClose={onClose}>
      <LoadingScreen error={error} />
    </Modal>
  )
}

function RevisionForm({ article, title, onClose, onChanged, onDeleted }: RevisionFormProps) {
  const { value: text, type: setText, forget, giveUp } = useTyped(`article ${article.id}`, article.text)
  const close = () => void giveUp(onClose)
  const [isHistoryShown, setHistoryShown] = useState(false)
  const [compared, setCompared] = useState<ArticleVersion | null>(null)

  const [save, isSaving] = useAction(async () => {
    if (!text.trim()) return toast('法条内容不能为空', { tone: 'danger' })
    const { text: stored } = await kestrane.updateArticleText(article.id, text)
    forget()
    if (stored === article.text) toast('文本没有变化')
    else toast('法条已更新，修改后的文本已存入历史版本', { tone: 'success' })
    onChanged()
  }, '保存没有完成，请再试一次')
  const [remove] = useAction(async () => {
    const question = `删除 ${article.displayNumber}？条文和历史版本无法恢复；相关笔记会保留，并记下原法条信息。`
    if (!(await confirmDialog(question + (await describeAttached({ articleId: article.id }))))) return
    await kestrane.deleteArticle(article.id)
    toast('法条已删除')
    onDeleted()
  }, '删除没有完成，请再试一次')

  const footer = (
    <>
      <Button variant="danger" className={styles.delete} onClick={() => void remove()}>
        删除法条
      </Button>
      <Button onClick={close}>取消</Button>
      <Button variant="primary" disabled={isSaving} onClick={() => void save()}>
        {isSaving ? '保存中…' : '保存修改'}
      </Button>
    </>
  )
  return (
    <Modal title={title} width={640} onClose={close} footer={footer}>
      {article.isOfficial && (
        <Hint>
          这是内置的官方法规，默认只读——AI 引用要回这里核实，改了就不再是官方文本。 确需修正导入错字时，先到设置 → 数据
          中开启「允许修订内置法规」； 修订后该条会标为「已编辑」，可从历史版本还原。
        </Hint>
      )}
      <textarea rows={10} aria-label="法条内容" value={text} onChange={(event) => setText(event.target.value)} />
      {compared && <Comparison version={compared} text={text} onClose={() => setCompared(null)} />}
      <div>
        <Button variant="quiet" onClick={() => setHistoryShown(!isHistoryShown)}>
          {isHistoryShown ? '收起历史版本' : '查看历史版本'}
        </Button>
        {isHistoryShown && <Versions articleId={article.id} onCompare={setCompared} onTake={setText} />}
      </div>
    </Modal>
  )
}
type RevisionFormProps = ArticleRevisionDialogProps & { title: string }

type ComparisonProps = { version: ArticleVersion; text: string; onClose: () => void }

function Comparison({ version, text, onClose }: ComparisonProps) {
  // A long text takes longer to compare than a letter to type.
  const settled = useDeferredValue(text)
  return (
    <section className={styles.comparison}>
      <header>
        <h3>版本对比：{formatLocalTime(version.createdAt)} → 当前编辑内容</h3>
        <DiffLegend />
        <Button variant="quiet" isSmall onClick={onClose}>
          关闭对比
        </Button>
      </header>
      <InlineDiff before={version.text} after={settled} />
    </section>
  )
}

type VersionsProps = { articleId: string; onCompare: (version: ArticleVersion) => void; onTake: (text: string) => void }

function Versions({ articleId, onCompare, onTake }: VersionsProps) {
  const { value: versions } = useAnswer('listArticleVersions', articleId)
  if (versions?.length === 0) return <Hint>暂无历史版本。</Hint>
  return (
    <Rows>
      {versions?.map((version) => (
        <Row
          key={version.id}
          name={formatLocalTime(version.createdAt)}
          place={version.text}
          facts={
            <>
              <Button variant="quiet" isSmall onClick={() => onCompare(version)}>
                对比
              </Button>
              <Button variant="quiet" isSmall onClick={() => onTake(version.text)}>
                填入此版本
              </Button>
            </>
          }
        />
      ))}
    </Rows>
  )
}
