// The library at the start of the program. When it is missing or doesn't open, the user is told why and, unless the file is
// whole, chooses what takes its place. Until he has chosen nothing is made and no copy goes.

import path from 'node:path'
import { dialog } from 'electron'
import type { FileActionResult } from '../../shared/app/app'
import { REPLACED_DAYS_KEPT } from '../../shared/backup/operations'
import { backupsDirectory } from '../backup/backupFiles'
import { describeCopy, findProvenCopy, listCopies } from '../backup/copies'
import { completeReplacement, isLibraryMissing, replaceLibrary } from '../backup/replaceLibrary'
import { restoreFrom } from '../backup/restoreDatabase'
import { chooseFile } from '../base/chooseFiles'
import { logMainError } from '../base/crashLog'
import { runJob } from '../base/runJob'
import { findStorageTrouble, isDamage, type StorageTrouble } from '../base/storageTrouble'
import { toUserMessage } from '../base/userMessages'
import { DamagedCorpusError } from '../corpus/corpusFiles'
import { NewerLibraryError } from '../database/migrate'
import { getDatabasePath } from '../database/openDatabase'
import { showFailure } from './crashGuards'

/** False when the program can't go on: the user knows why. */
export async function openLibraryWithUser(open: () => void): Promise<boolean> {
  try {
    completeReplacement()
    // Without copies it is the first start.
    if (isLibraryMissing() && (await listCopies()).length > 0) return await chooseLibrary(MISSING)
    open()
    return true
  } catch (error) {
    if (adviceFor(error) || (await isLibraryWhole(error))) {
      reportFailedStart(error)
      return false
    }
    return chooseLibrary(describeDamage(error))
  }
}

/** Some failures are the program's own. */
async function isLibraryWhole(error: unknown): Promise<boolean> {
  if (isDamage(error)) return false
  const content = await runJob('examineCopy', { file: getDatabasePath() }).catch(() => null)
  return content !== null
}

/** Ends the start: nothing but the words in this box is left of it. */
export function reportFailedStart(error: unknown): void {
  const logPath = logMainError('database-init', error)
  const advice = adviceFor(error) ?? WHOLE_ADVICE
  const lines = [`本地数据库初始化失败：${messageOf(error)}`, '', advice, '', '错误详情已记录到：', logPath]
  showFailure('Kestrane无法启动', lines)
}

const WHOLE_ADVICE = '数据库文件检查过，是完好的。请重新打开Kestrane；仍不行时重新安装应用，数据不会丢失。'

const ADVICE: Record<StorageTrouble, string> = {
  busy: 'Kestrane可能已在运行或有残留进程占用数据库：请关闭所有Kestrane窗口后重试；仍不行时重启电脑即可恢复，数据不会丢失。',
  full: '磁盘空间不足：请清理出一些空间后重新打开Kestrane，数据不会丢失。',
  unwritable:
    '数据还在，只是现在不允许写入：请检查数据库文件和它所在文件夹的权限，或磁盘是否只读，然后重新打开Kestrane。',
}

/** Null when the file itself may be damaged. In all other cases an older copy over it would cost the latest work. */
export function adviceFor(error: unknown): string | null {
  if (error instanceof DamagedCorpusError) {
    return '随程序附带的这个法规或案例文件已损坏：请重新安装应用。你的笔记和案件夹不受影响，不需要恢复备份。'
  }
  if (error instanceof NewerLibraryError) return '请到官网下载最新版本，覆盖安装即可。'
  const trouble = findStorageTrouble(error)
  return trouble && ADVICE[trouble]
}

type Trouble = { message: string; detail: string }

const MISSING: Trouble = {
  message: '没有找到你的数据库',
  detail: '笔记和案件夹都在这个文件里，它可能被清理、隔离或移走了。如果只是移走了，请先退出，放回原处再打开。',
}

function describeDamage(error: unknown): Trouble {
  const logPath = logMainError('database-init', error)
  return {
    message: '数据库打不开，可能已经损坏',
    detail: [
      `换上别的数据库以后，这个文件还会在备份文件夹里保留 ${REPLACED_DAYS_KEPT} 天。`,
      `本地数据库初始化失败：${messageOf(error)}\n错误详情已记录到：${logPath}`,
    ].join('\n\n'),
  }
}

const NO_COPY =
  '备份文件夹里没有完好的备份。如果另存过加密备份（.ksbak），请先从空白开始，再到「设置 → 数据」里恢复它。'

/** Asks until a library is open. False when the user ends the program. */
async function chooseLibrary({ message, detail }: Trouble): Promise<boolean> {
  const best = await findProvenCopy()
  const choices = [
    ...(best ? [{ label: '恢复这份备份', run: () => restoreFrom(path.join(backupsDirectory(), best.fileName)) }] : []),
    { label: '选择别的备份…', run: restoreOther },
    { label: '从空白开始', run: beginAnew },
  ]
  const { response } = await dialog.showMessageBox({
    type: 'warning',
    title: 'Kestrane无法启动',
    message,
    detail: [
      best ? `最近一份完好的备份：${describeCopy(best)}。` : NO_COPY,
      `数据库的位置：${getDatabasePath()}`,
      detail,
    ].join('\n\n'),
    buttons: [...choices.map(({ label }) => label), '退出'],
    defaultId: 0,
    cancelId: choices.length,
    noLink: true,
  })
  const choice = choices[response]
  if (!choice) return false
  const result = await choice.run()
  if (result.status === 'success') return true
  return chooseLibrary({ message: result.status === 'failed' ? result.message : message, detail })
}

/** An encrypted one needs a password, which this box can't ask for. */
async function restoreOther(): Promise<FileActionResult> {
  const filter = { name: 'Kestrane备份', extensions: ['db'] }
  const chosen = await chooseFile({ title: '恢复Kestrane数据库', filter, folder: backupsDirectory() })
  return chosen ? restoreFrom(chosen) : { status: 'canceled' }
}

async function beginAnew() {
  try {
    await replaceLibrary(null)
    return { status: 'success' as const }
  } catch (error) {
    return { status: 'failed' as const, message: toUserMessage(error, '没能新建数据库，原来的文件没有变化。') }
  }
}

const messageOf = (error: unknown) => (error instanceof Error ? error.message : String(error))
