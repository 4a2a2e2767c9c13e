// Why a file that the user has chosen could not be opened, by the codes of the system. What it holds is unknown then: it must not
// be called damaged.

const REASONS: readonly [RegExp, string][] = [
  [/^(?:ENOENT|ENOTDIR)$/, '这个文件不在原来的位置了：它被移走、改名或删除，或者所在的磁盘没有连接。请重新选择。'],
  [/^(?:EACCES|EPERM|EBUSY)$/, '这个文件现在打不开：它正被别的程序占用，或者你没有读取它的权限。'],
  [/^(?:EIO|ETIMEDOUT|ENXIO|UNKNOWN)$/, '这个文件没能读完。它在网盘或移动硬盘上的话，请先下载或复制到这台电脑再试。'],
]

/** `fallback` is for a file that was read, and whose content is at fault. */
export function describeUnopened(error: unknown, fallback: string): string {
  const code = error instanceof Error && 'code' in error ? String(error.code) : ''
  return REASONS.find(([codes]) => codes.test(code))?.[1] ?? fallback
}
