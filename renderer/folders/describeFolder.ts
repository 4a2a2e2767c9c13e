import type { Folder } from '../../shared/folders/folders'

/** What it holds, so that a case with its facts and files never looks emptier than one with a note. */
export function describeFolder({ articleCount, noteCount, factCount, dateCount, fileCount }: Folder): string {
  return [
    `${articleCount} 条法条`,
    `${noteCount} 条笔记`,
    factCount > 0 && `${factCount} 条事实`,
    dateCount > 0 && `${dateCount} 个日期`,
    fileCount > 0 && `${fileCount} 个文件`,
  ]
    .filter(Boolean)
    .join(' · ')
}

/** Null where no case has that name yet. */
export function findFolderByName(folders: readonly Folder[], name: string): Folder | null {
  const plain = (text: string) => text.normalize('NFKC').replace(/\s+/g, '').toLowerCase()
  return folders.find((folder) => plain(folder.name) === plain(name)) ?? null
}
