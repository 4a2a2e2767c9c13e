import type { SyncResult } from '../../../../shared/account/account'
import { Actions, toneClass } from '../../../ui/arrangement'
import { Button } from '../../../ui/Button'

type SyncOutcomeProps = { result: SyncResult; onJoin: () => void }

/** What the last sync did not reach; why, a notice has told. Nothing when all went well. */
export function SyncOutcome({ result, onJoin }: SyncOutcomeProps) {
  const sentences = describe(result)
  if (sentences.length === 0) return null
  return (
    <>
      <p role="status">
        <span className={toneClass('warning')}>{sentences.join('')}</span>
      </p>
      {result.hasOtherKey && (
        <Actions>
          <Button onClick={onJoin}>输入恢复码</Button>
        </Actions>
      )}
    </>
  )
}

function describe({ pushed, failed, unreadable, pullFailure, hasOtherKey }: SyncResult): string[] {
  if (hasOtherKey)
    return ['云端的笔记换了一把钥匙，要用另一台电脑上新的恢复码打开。在那之前，这台电脑的笔记只留在本机。']
  const sentences: string[] = []
  if (pullFailure) sentences.push(pushed > 0 ? '云端的改动没有取回来。' : '这次没有同步。')
  if (failed > 0) sentences.push(`有 ${failed} 条笔记的改动还没有传上去，都在这台电脑上，下次同步时再传。`)
  if (unreadable > 0) sentences.push(`云端有 ${unreadable} 条笔记用这台电脑的钥匙打不开，没有动它们。`)
  return sentences
}
