// The contents of a law: its chapters on the left, how each article begins on the sheet.

import { Ellipsis } from 'lucide-react'
import { useMemo, useRef, useState } from 'react'
import { useNavigate, useParams } from 'react-router'
import type { Article, Law } from '../../shared/library/laws'
import { hasPage } from '../base/pagePaths'
import { useAnswer } from '../base/useAnswer'
import { ActionMenu } from '../ui/ActionMenu'
import { Button } from '../ui/Button'
import { confirmDialog } from '../ui/ConfirmDialog'
import { EmptyState } from '../ui/EmptyState'
import { formatLocalDate } from '../ui/localTime'
import { PageHeader } from '../ui/PageHeader'
import { PageFill, Pane, PaneDivider, Panes } from '../ui/Panes'
import { Sheet } from '../ui/Sheet'
import { formatCount } from '../ui/text'
import { toast } from '../ui/toast'
import { useAction } from '../ui/useAction'
import { useResizableWidth } from '../ui/useResizableWidth'
import { useScrollPlace } from '../ui/useScrollPlace'
import { AddArticleDialog } from './contents/AddArticleDialog'
import { exportLawFile } from './exportLawFile'
import { LawMetaDialog } from './LawMetaDialog'
import { ArticleCardGrid } from './reading/ArticleCardGrid'
import { useArticleDirectory } from './reading/ArticleDirectory'
import { CorpusGapNotice } from './reading/CorpusGapNotice'
import { toSelfLaw } from './reading/selfLaw'

const NO_ARTICLES: Article[] = []

export function LawContentsPage() {
  const { lawId = '' } = useParams()
  const laws = useAnswer('listLaws')
  const answer = useAnswer('listArticles', lawId)
  const law = laws.value?.find(({ id }) => id === lawId)
  const articles = answer.value ?? NO_ARTICLES
  const selfLaw = useMemo(() => toSelfLaw(articles), [articles])
  const [isAdding, setAdding] = useState(false)
  const sheet = useRef<HTMLElement>(null)
  useScrollPlace(sheet)
  // Each article bears the title and the validity of its law.
  function reload() {
    laws.reload()
    answer.reload()
  }
  return (
    <PageFill>
      <PageHeader
        title={law?.title ?? '法律条文'}
        subtitle={law || answer.value ? describeLaw(law, articles.length) : undefined}
      >
        {(law || !laws.value) && <Button onClick={() => setAdding(true)}>添加法条</Button>}
        {law && <LawActions law={law} onChanged={reload} />}
      </PageHeader>
      <CorpusGapNotice lawId={lawId} />
      <Panes>
        <Directory articles={articles} />
        <Sheet ref={sheet}>
          {articles.length > 0 && <ArticleCardGrid key={lawId} articles={articles} selfLaw={selfLaw} />}
          {answer.value?.length === 0 && laws.value && <NoArticles isKnown={law !== undefined} />}
        </Sheet>
      </Panes>
      {isAdding && (
        <AddArticleDialog
          lawId={lawId}
          onClose={() => setAdding(false)}
          onSaved={() => {
            setAdding(false)
            reload()
          }}
        />
      )}
    </PageFill>
  )
}

function NoArticles({ isKnown }: { isKnown: boolean }) {
  if (!isKnown) return <EmptyState title="没有找到这部法规" hint="它可能已被删除，或者地址有误。" />
  return <EmptyState title="该法规还没有条文" hint="点标题旁的「添加法条」录入，或回法律库导入文档。" />
}

function Directory({ articles }: { articles: readonly Article[] }) {
  const navigate = useNavigate()
  const { head, list } = useArticleDirectory({ articles, onSelect: ({ id }) => void navigate(`/article/${id}`) })
  const { width, startResize } = useResizableWidth({
    storageKey: 'kestrane-law-toc-width',
    initial: 280,
    min: 200,
    max: 460,
  })
  return (
    <>
      <Pane label="目录" kind="rail" width={width} head={head}>
        {list}
      </Pane>
      <PaneDivider label="拖动调整目录宽度" onResizeStart={startResize} />
    </>
  )
}

function LawActions({ law, onChanged }: { law: Law; onChanged: () => void }) {
  const navigate = useNavigate()
  const [isEditing, setEditing] = useState(false)
  const [moveToTrash] = useAction(async () => {
    const question = `将《${law.title}》移入回收站？相关笔记不会被删除，可在回收站恢复。`
    if (!(await confirmDialog(question))) return
    await kestrane.deleteLaw(law.id)
    toast(`已将《${law.title}》移入回收站`)
    void navigate('/laws')
  }, '没有移入回收站，请再试一次')
  return (
    <>
      <ActionMenu
        label="法规操作"
        icon={<Ellipsis />}
        items={[
          { label: '编辑信息', onSelect: () => setEditing(true) },
          ...(hasPage('/compare')
            ? [{ label: '对照阅读', onSelect: () => void navigate(`/compare?left=${law.id}`) }]
            : []),
          { label: '导出 Word', onSelect: () => void exportLawFile(law.id, 'docx') },
          { label: '导出 PDF', onSelect: () => void exportLawFile(law.id, 'pdf') },
          { label: '导出 JSON', onSelect: () => void exportLawFile(law.id, 'json') },
          { label: '移入回收站', isDanger: true, onSelect: () => void moveToTrash() },
        ]}
      />
      {isEditing && (
        <LawMetaDialog
          law={law}
          onClose={() => setEditing(false)}
          onSaved={() => {
            setEditing(false)
            onChanged()
          }}
        />
      )}
    </>
  )
}

const YEAR_MS = 365 * 24 * 3_600_000

function describeLaw(law: Law | undefined, articleCount: number): string {
  const count = `共 ${formatCount(law?.articleCount ?? articleCount)} 条`
  const date = law?.dataDate || law?.updatedAt
  if (!date) return count
  const isOld = Date.now() - Date.parse(date) > YEAR_MS
  // Of a file that the user has brought in nobody knows how old its text is.
  const event = law?.origin !== 'import' ? '数据更新于' : law.dataDate ? '导入于' : '更新于'
  return `${count} · ${event} ${formatLocalDate(date)}${isOld ? '（超过一年，建议核对新版）' : ''}`
}
