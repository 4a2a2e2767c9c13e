// Why a file could not be written, by the codes of the system and of SQLite. What is stored is whole in all these cases.

export type StorageTrouble = 'busy' | 'full' | 'unwritable'

const CODES: Record<StorageTrouble, RegExp> = {
  busy: /^(?:EBUSY|SQLITE_(?:BUSY|LOCKED).*)$/,
  // On a disk with no room for SQLite's smallest side file the code speaks of that file's size.
  full: /^(?:ENOSPC|EDQUOT|SQLITE_FULL|SQLITE_IOERR_SHMSIZE)$/,
  unwritable: /^(?:EACCES|EPERM|EROFS|SQLITE_(?:READONLY|CANTOPEN|PERM).*)$/,
}

/** Null for any other error. One that was put into words for the user has the real one as its cause. */
export function findStorageTrouble(error: unknown): StorageTrouble | null {
  if (!(error instanceof Error)) return null
  const code = 'code' in error ? String(error.code) : ''
  const troubles = Object.keys(CODES) as StorageTrouble[]
  return troubles.find((trouble) => CODES[trouble].test(code)) ?? findStorageTrouble(error.cause)
}

/** The file itself has suffered: an older copy is the way back. */
export function isDamage(error: unknown): boolean {
  const code = error instanceof Error && 'code' in error ? String(error.code) : ''
  return /^SQLITE_(?:CORRUPT|NOTADB|IOERR_(?:READ|SHORT_READ|CORRUPTFS))/.test(code)
}

const SENTENCES: Record<StorageTrouble | 'damage', string> = {
  busy: '数据库正被别的程序占用，这一步没有保存。稍后再试一次。',
  full: '磁盘空间不足，这一步没有保存。清理出一些空间后再试一次。',
  unwritable: '数据库现在不允许写入，这一步没有保存。检查磁盘和文件夹的权限后再试一次。',
  damage: '数据库里有损坏的地方，这一步没有完成。请到「设置 → 数据」恢复一份完好的备份。',
}

/** For what a page hears when the database refuses, whatever was wanted of it. SQLite says it in English. */
export function putRefusalIntoWords(error: unknown): unknown {
  const isOfDatabase = error instanceof Error && 'code' in error && /^SQLITE_|^ENOSPC$/.test(String(error.code))
  const trouble = isDamage(error) ? 'damage' : isOfDatabase && findStorageTrouble(error)
  return trouble ? new Error(SENTENCES[trouble], { cause: error }) : error
}
