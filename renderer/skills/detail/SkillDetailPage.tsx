// One skill: where it comes from, on which articles it rests, and a calculator to try at once.

import { ArrowLeft } from 'lucide-react'
import { bodySections } from '../../../shared/skills/disclosure'
import type { SkillListEntry, SkillPackage, SkillSource } from '../../../shared/skills/skills'
import { Actions, FactTable, Panels } from '../../ui/arrangement'
import { Badge } from '../../ui/Badge'
import { Button } from '../../ui/Button'
import { confirmDialog } from '../../ui/ConfirmDialog'
import { MarkdownView } from '../../ui/MarkdownView'
import { PageHeader } from '../../ui/PageHeader'
import { Panel, PanelHeading } from '../../ui/Panel'
import { toast, toastExportResult } from '../../ui/toast'
import { useAction } from '../../ui/useAction'
import { SkillCalculator } from './SkillCalculator'
import { SkillLawRefs } from './SkillLawRefs'
import styles from './SkillDetailPage.module.css'

const SOURCE_LABELS: Record<SkillSource, string> = {
  builtin: '随应用分发',
  catalog: '技能目录',
  import: '文件导入',
}

/** The program does nothing with such a package but show it. */
function isForReading({ kind }: SkillPackage): boolean {
  return kind === 'template' || kind === 'prompt' || kind === 'routine'
}

type SkillDetailPageProps = {
  entry: SkillListEntry
  hasUpdate: boolean
  onBack: () => void
  onChanged: () => void
  onUpdate: () => void
}

export function SkillDetailPage({ entry, hasUpdate, onBack, onChanged, onUpdate }: SkillDetailPageProps) {
  const { skill, source, enabled } = entry
  const [toggle] = useAction(async () => {
    await kestrane.setSkillEnabled(skill.id, !enabled)
    onChanged()
  }, '技能的开关没有改成，请再试一次')
  const [exportFile] = useAction(
    async () => toastExportResult(await kestrane.exportSkill(skill.id), '可以发给同行'),
    '技能文件没有保存成功，换个位置再试一次。',
  )
  const [uninstall] = useAction(async () => {
    const loss = source === 'import' ? '要再用时，得重新导入它的文件。' : ''
    if (!(await confirmDialog(`卸载「${skill.name}」？${loss}`))) return
    const answer = await kestrane.uninstallSkill(skill.id)
    if (answer.status === 'error') {
      toast(answer.message, { tone: 'danger' })
      return
    }
    onChanged()
    toast(`已卸载「${skill.name}」`)
  }, '技能没有卸载，请再试一次')
  return (
    <>
      <Button variant="quiet" className={styles.back} onClick={onBack}>
        <ArrowLeft />
        返回技能列表
      </Button>
      <PageHeader title={skill.name} subtitle={skill.summary}>
        {source !== 'builtin' && (
          <Button variant="quiet" onClick={() => uninstall()}>
            卸载
          </Button>
        )}
        <Button onClick={() => toggle()}>{enabled ? '停用' : '启用'}</Button>
        <Button onClick={() => exportFile()}>导出</Button>
        {hasUpdate && (
          <Button variant="primary" onClick={onUpdate}>
            更新到新版本
          </Button>
        )}
      </PageHeader>
      <Panels>
        {skill.kind === 'calculator' && <SkillCalculator entry={entry} skill={skill} />}
        {skill.kind === 'playbook' && (
          <Panel>
            <ul className={styles.items}>
              {skill.body.items.map(({ title, description }) => (
                <li key={title}>
                  <strong>{title}</strong>
                  {description && ` · ${description}`}
                </li>
              ))}
            </ul>
          </Panel>
        )}
        {isForReading(skill) &&
          bodySections(skill).map(({ title, lines }) => (
            <Panel key={title}>
              <PanelHeading title={title} />
              <div className={styles.text}>{lines.join('\n')}</div>
            </Panel>
          ))}
        <Panel>
          <PanelHeading title="出处">
            {hasUpdate && <Badge tone="accent">有新版本</Badge>}
            {!enabled && <Badge>已停用</Badge>}
          </PanelHeading>
          <div className={styles.source}>
            {skill.kind === 'calculator' && skill.body.explain && <MarkdownView text={skill.body.explain} />}
            <SkillLawRefs lawRefs={skill.lawRefs} />
            <Actions>
              <FactTable
                facts={[
                  { label: '版本', value: skill.version },
                  { label: '来源', value: SOURCE_LABELS[source] },
                ]}
              />
            </Actions>
          </div>
        </Panel>
      </Panels>
    </>
  )
}
