// The skills: calculators and review checklists, which to switch on, and what comes in from outside. The address names the
// one that is open.

import { useState } from 'react'
import { useSearchParams } from 'react-router'
import { holdsWords } from '../../shared/base/holdsWords'
import type { SkillCatalog, SkillUpdate } from '../../shared/skills/catalog'
import { KIND_LABELS } from '../../shared/skills/disclosure'
import type { SkillListEntry } from '../../shared/skills/skills'
import { useAnswer } from '../base/useAnswer'
import { Badge } from '../ui/Badge'
import { Button } from '../ui/Button'
import { EmptyState } from '../ui/EmptyState'
import { SearchField } from '../ui/fields'
import { HighlightMatch } from '../ui/HighlightMatch'
import { LoadingScreen, Spinner } from '../ui/LoadingScreen'
import { PageHeader } from '../ui/PageHeader'
import { PageScroll } from '../ui/PageScroll'
import { Panel } from '../ui/Panel'
import { Row, Rows } from '../ui/Rows'
import { Toolbar } from '../ui/Toolbar'
import { toast } from '../ui/toast'
import { useAction } from '../ui/useAction'
import { SkillDetailPage } from './detail/SkillDetailPage'
import { SkillInstallDialog } from './install/SkillInstallDialog'
import { useSkillInstall } from './install/useSkillInstall'
import { reportSkillUse } from './skillUsage'
import styles from './SkillsPage.module.css'

export function SkillsPage() {
  const [address, setAddress] = useSearchParams()
  const { value: skills, error, reload } = useAnswer('listSkills')
  const catalog = useCatalogCheck()
  // Whoever looks at one skill comes back to the same list.
  const [query, setQuery] = useState('')
  const install = useSkillInstall((skillId) => {
    catalog.forgetUpdate(skillId)
    reload()
  })
  const update = ({ skill }: SkillListEntry) => {
    const path = catalog.findPath(skill.id)
    if (path) void install.showPreview(() => kestrane.previewSkillFromCatalog(path))
    else toast('这个技能的新版本暂时取不到：先点一次「检查更新」，再回来装。', { tone: 'danger' })
  }
  const open = (skillId?: string) => setAddress(skillId ? { id: skillId } : {}, { replace: true })
  if (!skills) {
    return (
      <PageScroll>
        <LoadingScreen error={error} />
      </PageScroll>
    )
  }
  const selected = skills.find(({ skill }) => skill.id === address.get('id'))
  return (
    <PageScroll>
      {selected ? (
        <SkillDetailPage
          key={selected.skill.id}
          entry={selected}
          hasUpdate={catalog.hasUpdate(selected)}
          onBack={() => open()}
          onChanged={reload}
          onUpdate={() => update(selected)}
        />
      ) : (
        <SkillList
          skills={skills}
          {...{ catalog, query, setQuery }}
          onOpen={open}
          onChanged={reload}
          onUpdate={update}
          onImport={() => void install.showPreview(() => kestrane.previewSkillImport())}
        />
      )}
      {install.preview && (
        <SkillInstallDialog
          disclosure={install.preview.disclosure}
          isInstalling={install.isInstalling}
          onConfirm={() => install.preview && void install.confirm(install.preview)}
          onCancel={install.cancel}
        />
      )}
    </PageScroll>
  )
}

type SkillListProps = {
  skills: SkillListEntry[]
  catalog: CatalogCheck
  query: string
  setQuery: (query: string) => void
  onOpen: (skillId: string) => void
  onChanged: () => void
  onUpdate: (entry: SkillListEntry) => void
  onImport: () => void
}

function SkillList({ skills, catalog, query, setQuery, onOpen, onChanged, onUpdate, onImport }: SkillListProps) {
  const shown = skills.filter(({ skill }) => holdsWords([skill.name, skill.summary, ...skill.scene].join(' '), query))
  const [toggle] = useAction(async (entry: SkillListEntry) => {
    if (!(await kestrane.setSkillEnabled(entry.skill.id, !entry.enabled))) return
    onChanged()
    reportSkillUse(entry)
  }, '技能的开关没有改成，请再试一次')
  return (
    <>
      <PageHeader
        title="技能"
        subtitle="法定算法的计算器与审查清单。每个都带法规出处，计算器还写明怎么算，都可以导出分享。"
      >
        <Button onClick={() => catalog.check()}>
          {catalog.isChecking && <Spinner />}
          检查更新
        </Button>
        <Button variant="primary" onClick={onImport}>
          导入技能
        </Button>
      </PageHeader>
      <Toolbar
        search={<SearchField label="搜索技能" placeholder="搜技能名或适用场景" value={query} onChange={setQuery} />}
        count={`${shown.length} 个技能`}
      />
      {shown.length === 0 ? (
        <EmptyState title={`没有匹配「${query}」的技能。`} hint="换个词再搜，或点「导入技能」装一个别人分享的。" />
      ) : (
        <Panel>
          <Rows>
            {shown.map((entry) => (
              <Row
                key={entry.skill.id}
                name={
                  <span className={styles.name}>
                    <HighlightMatch text={entry.skill.name} query={query} />
                    {!entry.enabled && <Badge>已停用</Badge>}
                    {catalog.hasUpdate(entry) && <Badge tone="accent">有新版本</Badge>}
                  </span>
                }
                place={entry.skill.summary}
                facts={KIND_LABELS[entry.skill.kind]}
                onSelect={() => onOpen(entry.skill.id)}
                actions={
                  <>
                    {catalog.hasUpdate(entry) && (
                      <Button isSmall onClick={() => onUpdate(entry)}>
                        更新
                      </Button>
                    )}
                    <Button variant="quiet" isSmall onClick={() => toggle(entry)}>
                      {entry.enabled ? '停用' : '启用'}
                    </Button>
                  </>
                }
              />
            ))}
          </Rows>
        </Panel>
      )}
    </>
  )
}

type CatalogCheck = ReturnType<typeof useCatalogCheck>

/** What the last look into the catalogue found; forgotten with the page. */
function useCatalogCheck() {
  const [catalog, setCatalog] = useState<SkillCatalog | null>(null)
  const [updates, setUpdates] = useState<SkillUpdate[]>([])
  const [check, isChecking] = useAction(async () => {
    const answer = await kestrane.fetchSkillCatalog()
    if (answer.status === 'failed') {
      toast(answer.message, { tone: 'danger' })
      return
    }
    setCatalog(answer.catalog)
    setUpdates(answer.updates)
    const count = answer.updates.length
    toast(count > 0 ? `目录里有 ${count} 个技能可以更新` : '已是最新，没有要更新的技能', { tone: 'success' })
  }, '暂时拉不到技能目录：已装的技能照常可用。检查网络后再试一次。')
  return {
    check,
    isChecking,
    hasUpdate: ({ skill }: SkillListEntry) => updates.some(({ id }) => id === skill.id),
    forgetUpdate: (skillId: string) => setUpdates((old) => old.filter(({ id }) => id !== skillId)),
    findPath(skillId: string): string | null {
      const path = catalog?.skills.find(({ id }) => id === skillId)?.path
      return typeof path === 'string' ? path : null
    },
  }
}
