import { useAnswer } from '../../base/useAnswer'
import type { AssistantSubject } from '../assistantRun'

type SubjectNameProps = Pick<AssistantSubject, 'folderId' | 'sourceContext'>

/** What a task is about: its case, or the document that came with it. Nothing for a task about neither. */
export function SubjectName({ folderId, sourceContext }: SubjectNameProps) {
  return folderId ? <FolderName folderId={folderId} /> : readFileName(sourceContext)
}

export function FolderName({ folderId }: { folderId: string }) {
  const { value: folders } = useAnswer('listFolders')
  return folders && (folders.find(({ id }) => id === folderId)?.name ?? '已删除的案件')
}

/** A page hands over a document as JSON, and its own fields as text. */
export function readFileName(material = ''): string {
  const [, name] = /^\{"fileName":("(?:[^"\\]|\\.)*")/.exec(material) ?? []
  return name === undefined ? '' : JSON.parse(name)
}
