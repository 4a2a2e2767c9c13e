// All that a package holds, before it is installed.

import type { SkillDisclosure } from '../../../shared/skills/disclosure'
import { FactTable, Hint } from '../../ui/arrangement'
import { Badge } from '../../ui/Badge'
import { DialogButtons } from '../../ui/DialogButtons'
import { Disclosure } from '../../ui/Disclosure'
import { Modal } from '../../ui/Modal'
import styles from './SkillInstallDialog.module.css'

type SkillInstallDialogProps = {
  disclosure: SkillDisclosure
  isInstalling: boolean
  onConfirm: () => void
  onCancel: () => void
}

export function SkillInstallDialog({ disclosure, isInstalling, onConfirm, onCancel }: SkillInstallDialogProps) {
  const { name, kindLabel, version, summary, scene, replaces, permissions, lawRefs, sections, raw } = disclosure
  const facts = [
    { label: '来源', value: disclosure.sourceLabel },
    { label: '作者', value: disclosure.author },
    { label: '许可', value: disclosure.license },
    ...(scene.length > 0 ? [{ label: '适用场景', value: scene.join('、') }] : []),
  ]
  return (
    <Modal
      title="装之前先看一遍"
      width={640}
      onClose={onCancel}
      footer={
        <>
          <Hint className={styles.note}>装进来之后随时能停用或卸载。</Hint>
          <DialogButtons
            onCancel={onCancel}
            onConfirm={onConfirm}
            label="确认安装"
            busyLabel="正在安装…"
            isBusy={isInstalling}
          />
        </>
      }
    >
      <div className={styles.content}>
        <header>
          <h3>
            {name} <Badge>{kindLabel}</Badge> <Badge>{version}</Badge>
          </h3>
          <p>{summary}</p>
        </header>
        <FactTable facts={facts} />
        {replaces && (
          <p className={styles.warning}>
            本机已有「{replaces.name}」{replaces.version}，确认后会被这一版换掉。
          </p>
        )}
        <Section title="装上它不会给它任何权限" lines={permissions} />
        {lawRefs.length > 0 && <Section title="法规出处" lines={lawRefs} />}
        {sections.map(({ title, lines }) => (
          <Section key={title} title={title} lines={lines} />
        ))}
        <Disclosure label="看技能包原文">
          <pre className={styles.raw}>{raw}</pre>
        </Disclosure>
      </div>
    </Modal>
  )
}

function Section({ title, lines }: { title: string; lines: string[] }) {
  return (
    <section>
      <h4>{title}</h4>
      <ul className={styles.lines}>
        {lines.map((line, index) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: the lines of a package keep their places.
          <li key={index}>{line}</li>
        ))}
      </ul>
    </section>
  )
}
