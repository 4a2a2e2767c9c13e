// How a skill comes in: a preview from the main process opens the dialog, and only what the dialog shows is installed.

import { useState } from 'react'
import type { SkillFailure, SkillInstallPreview } from '../../../shared/skills/operations'
import { toast } from '../../ui/toast'
import { useAction } from '../../ui/useAction'

export function useSkillInstall(onInstalled: (skillId: string) => void) {
  const [preview, setPreview] = useState<SkillInstallPreview | null>(null)
  const [showPreview] = useAction(
    async (ask: () => Promise<SkillInstallPreview | SkillFailure | { status: 'canceled' }>) => {
      const answer = await ask()
      if (answer.status === 'ok') setPreview(answer)
      else if (answer.status === 'failed') toast(answer.message, { tone: 'danger' })
    },
    '技能包没有读出来，已装的技能不受影响，请再试一次',
  )
  const [confirm, isInstalling] = useAction(async ({ token, disclosure }: SkillInstallPreview) => {
    const answer = await kestrane.confirmSkillInstall(token)
    if (answer.status === 'failed') {
      toast(answer.message, { tone: 'danger' })
      return
    }
    setPreview(null)
    onInstalled(disclosure.id)
    toast(`已装上「${answer.name}」，默认启用`, { tone: 'success' })
  }, '技能没有装上，已装的技能不受影响，请再试一次')
  return { preview, showPreview, confirm, isInstalling, cancel: () => setPreview(null) }
}
