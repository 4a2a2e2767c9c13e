// What was recognised in one file, for the user to correct and confirm, and then what became of it.

import { useMemo, useRef, useState } from 'react'
import type { ImportWarning, LawImportPreview, LawImportResult } from '../../../shared/corpus/lawImport'
import { Actions, Hint } from '../../ui/arrangement'
import { Button } from '../../ui/Button'
import { Chip, Chips } from '../../ui/Chips'
import { Modal } from '../../ui/Modal'
import { Options } from '../../ui/Options'
import { toast } from '../../ui/toast'
import { useAction } from '../../ui/useAction'
import { type LawMeta, LawMetaFields } from '../LawMetaFields'
import { ImportArticlePreview } from './ImportArticlePreview'
import { importFormatLabel } from './importPreview'
import styles from './LawImportPreviewDialog.module.css'

type LawImportPreviewDialogProps = {
  preview: LawImportPreview
  /** Files that wait behind this one. */
  pendingCount: number
  /** This file is done with or skipped. */
  onClose: () => void
  /** The user wants to see the law. */
  onImported: (lawId: string) => void
  onAbortQueue: () => void
}

const NOT_RECOGNISED = '未自动识别，可手动填写或留空'
const PLACEHOLDERS = {
  title: '',
  officialId: NOT_RECOGNISED,
  category: NOT_RECOGNISED,
  issuingAuthority: NOT_RECOGNISED,
}

export function LawImportPreviewDialog(props: LawImportPreviewDialogProps) {
  const { preview, pendingCount, onClose, onAbortQueue } = props
  const { articles, sections, existingLawId, beside, warnings } = preview
  const [isUpdate, setUpdate] = useState(existingLawId !== null && !beside?.reason)
  const [meta, setMeta] = useState(() => nameText(preview, preview.meta, isUpdate))
  const [result, setResult] = useState<LawImportResult | null>(null)
  const [query, setQuery] = useState('')
  const articleList = useRef<HTMLDivElement>(null)
  const placed = useMemo(() => articles.map((article, index) => ({ ...article, id: String(index) })), [articles])
  const [commit, isImporting] = useAction(async () => {
    if (!meta.title.trim()) return toast('请填写法规名称', { tone: 'danger' })
    setResult(await kestrane.commitLawImport({ lawId: isUpdate ? existingLawId : null, meta, sections, articles }))
    toast('法规导入完成', { tone: 'success' })
  }, '导入没有完成，请再试一次')
  if (result) return <ImportResult {...props} title={meta.title.trim()} result={result} />
  const waiting = pendingCount > 0 ? ` · 队列中还有 ${pendingCount} 个文件待导入` : ''
  return (
    <Modal
      title="导入法规预览"
      width={640}
      onClose={onClose}
      footer={
        <>
          {pendingCount > 0 && (
            <Button variant="danger" className={styles.abort} onClick={onAbortQueue}>
              停止批量导入（含后续 {pendingCount} 个）
            </Button>
          )}
          <Button onClick={onClose}>{pendingCount > 0 ? '跳过此文件' : '取消'}</Button>
          <Button variant="primary" disabled={isImporting || articles.length === 0} onClick={() => commit()}>
            {isImporting ? '导入中…' : `确认导入 ${articles.length} 条`}
          </Button>
        </>
      }
    >
      <header>
        <h3>{preview.fileName}</h3>
        <Hint>
          {`${importFormatLabel(preview.format)} · 识别出 ${articles.length} 条法条、${sections.length} 个章节${waiting}`}
        </Hint>
      </header>
      {warnings.length > 0 && (
        <ImportWarnings
          warnings={warnings}
          onShow={(articleNumber) => {
            setQuery(String(articleNumber))
            articleList.current?.scrollIntoView({ behavior: 'smooth' })
          }}
        />
      )}
      {(existingLawId || beside) && (
        <ExistingLaw
          preview={preview}
          isUpdate={isUpdate}
          onChoose={(isUpdate) => {
            setUpdate(isUpdate)
            setMeta(nameText(preview, meta, isUpdate))
          }}
        />
      )}
      <LawMetaFields meta={meta} onChange={setMeta} placeholders={PLACEHOLDERS} />
      {articles.length > 0 && (
        <div ref={articleList}>
          <ImportArticlePreview articles={placed} query={query} onQueryChange={setQuery} />
        </div>
      )}
    </Modal>
  )
}

type ImportWarningsProps = { warnings: ImportWarning[]; onShow: (articleNumber: number) => void }

function ImportWarnings({ warnings, onShow }: ImportWarningsProps) {
  return (
    <section className={styles.warnings}>
      <h3>解析提醒</h3>
      {warnings.map(({ message, suggestion, articleRefs = [] }) => (
        <div key={message} className={styles.warning}>
          <p>{message}</p>
          {articleRefs.length > 0 && (
            <Actions>
              {articleRefs.map(({ articleNumber, label }) => (
                <Button key={articleNumber} isSmall title="在条文预览中查看" onClick={() => onShow(articleNumber)}>
                  {label}
                </Button>
              ))}
            </Actions>
          )}
          {suggestion && <Hint>处理建议：{suggestion}</Hint>}
        </div>
      ))}
    </section>
  )
}

/** Beside the law of its title a text has a name of its own. */
function nameText({ meta, beside }: LawImportPreview, edited: LawMeta, isUpdate: boolean): LawMeta {
  if (!beside) return edited
  const { title, status } = isUpdate ? meta : beside
  return { ...edited, title, status }
}

type ExistingLawProps = {
  preview: LawImportPreview
  isUpdate: boolean
  onChoose: (isUpdate: boolean) => void
}

function ExistingLaw({ preview, isUpdate, onChoose }: ExistingLawProps) {
  const { existingLawId, existingDiff, beside } = preview
  return (
    <section>
      <h3>库中已有同名法规</h3>
      {beside?.reason && <Hint>{beside.reason}</Hint>}
      {existingLawId && (
        <Options
          label="库中已有同名法规"
          options={[
            {
              value: 'update',
              label: '更新已有数据（笔记不受影响）',
              hint: existingDiff && isUpdate ? describeDiff(existingDiff) : undefined,
            },
            { value: 'new', label: '另存为新法规' },
          ]}
          value={isUpdate ? 'update' : 'new'}
          onSelect={(value) => onChoose(value === 'update')}
        />
      )}
    </section>
  )
}

function describeDiff(diff: NonNullable<LawImportPreview['existingDiff']>): string {
  const { addedArticleCount, updatedArticleCount, missingArticleCount } = diff
  const changes = `与库中现有数据对比：新增 ${addedArticleCount} 条、内容变化 ${updatedArticleCount} 条`
  const missing = `；库中另有 ${missingArticleCount} 条未出现在新文件中，导入后会保留；这份是较新的全文时，它们标为已废止`
  return `${changes}${missingArticleCount > 0 ? missing : ''}。你的笔记、高亮和收藏都会保留。`
}

type ImportResultProps = LawImportPreviewDialogProps & { title: string; result: LawImportResult }

function ImportResult({ title, result, pendingCount, onClose, onImported }: ImportResultProps) {
  const facts = [
    `共 ${result.articleCount} 条`,
    `${result.sectionCount} 个章节`,
    `新增 ${result.addedArticleCount}`,
    `更新 ${result.updatedArticleCount}`,
  ]
  if (result.missingArticleCount > 0) facts.push(`旧版遗留 ${result.missingArticleCount} 条已保留`)
  const show = () => onImported(result.lawId)
  const buttons =
    pendingCount > 0 ? (
      <>
        <Button onClick={show}>查看法规（不再导入剩余文件）</Button>
        <Button variant="primary" onClick={onClose}>
          继续导入下一个（还剩 {pendingCount} 个）
        </Button>
      </>
    ) : (
      <>
        <Button onClick={onClose}>关闭</Button>
        <Button variant="primary" onClick={show}>
          查看法规
        </Button>
      </>
    )
  return (
    <Modal title="导入完成" width={520} onClose={onClose} footer={buttons}>
      <p>《{title}》已导入本地法律库</p>
      <Chips label="导入结果">
        {facts.map((fact) => (
          <Chip key={fact} label={fact} />
        ))}
      </Chips>
    </Modal>
  )
}
