// What the user is told when the database does not open. The program ends then.

import { logMainError } from '../base/crashLog'
import { DamagedCorpusError } from '../corpus/corpusFiles'
import { showFailure } from './crashGuards'

export function reportFailedDatabase(error: unknown): void {
  const message = error instanceof Error ? error.message : String(error)
  const logPath = logMainError('database-init', error)
  const advice = error instanceof DamagedCorpusError ? DAMAGED_CORPUS_ADVICE : adviceFor(message)
  const lines = [`本地数据库初始化失败：${message}`, '', advice, '', '错误详情已记录到：', logPath]
  showFailure('Kestrane无法启动', lines)
}

/** The user's own data is whole. */
const DAMAGED_CORPUS_ADVICE =
  '随程序附带的这个法规或案例文件已损坏：请重新安装应用。你的笔记和案件夹不受影响，不需要恢复备份。'

export function adviceFor(message: string): string {
  if (/locked|busy/i.test(message)) {
    return 'Kestrane可能已在运行或有残留进程占用数据库：请关闭所有Kestrane窗口后重试；仍不行时重启电脑即可恢复，数据不会丢失。'
  }
  // The file is whole: an older backup over it would cost the user's latest work.
  if (/disk is full|no space left/i.test(message)) {
    return '磁盘空间不足：请清理出一些空间后重新打开Kestrane，数据不会丢失。'
  }
  return '请尝试恢复数据库备份，或重新安装应用。'
}
