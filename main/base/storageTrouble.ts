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
