// The skills that suit a case, by its cause of action. The user can have none for a case for good.

import { Calculator, ListChecks } from 'lucide-react'
import { useState } from 'react'
import type { FolderFact } from '../../shared/folders/folders'
import { scenesForCause } from '../../shared/skills/recommendSkills'
import { existingPage } from '../base/pagePaths'
import { useAnswer } from '../base/useAnswer'
import { ActionCard } from '../ui/ActionCard'
import { Columns } from '../ui/arrangement'
import { Button } from '../ui/Button'
import { keepChoice } from '../ui/keepChoice'
import { Panel, PanelHeading } from '../ui/Panel'
import { readFromPage } from '../ui/pageStorage'

const FOLDER_SKILL_RECS_KEY = 'kestrane.folderSkillRecsDismissed'

export function FolderSkillSuggestions({ folderId, facts }: { folderId: string; facts: FolderFact[] }) {
  const [isDismissed, setDismissed] = useState(() => readDismissedSkillFolders().includes(folderId))
  const scenes = scenesForCause(facts.find(({ field }) => field === '案由')?.value ?? '')
  const { value: skills } = useAnswer(isDismissed || scenes.length === 0 ? null : 'recommendSkills', scenes)
  if (isDismissed || !skills?.length) return null
  function dismiss() {
    const dismissed = new Set([...readDismissedSkillFolders(), folderId])
    keepChoice(FOLDER_SKILL_RECS_KEY, JSON.stringify([...dismissed]))
    setDismissed(true)
  }
  return (
    <Panel>
      <PanelHeading title="这类案子常用的技能">
        <Button variant="quiet" isSmall onClick={dismiss}>
          不再推荐
        </Button>
      </PanelHeading>
      <Columns>
        {skills.map(({ skill }) => (
          <ActionCard
            key={skill.id}
            icon={skill.kind === 'calculator' ? <Calculator /> : <ListChecks />}
            title={skill.name}
            hint={skill.summary}
            to={existingPage(`/skills?id=${encodeURIComponent(skill.id)}`)}
          />
        ))}
      </Columns>
    </Panel>
  )
}

function readDismissedSkillFolders(): string[] {
  const stored = readFromPage(FOLDER_SKILL_RECS_KEY)
  return Array.isArray(stored) ? stored.map(String) : []
}
