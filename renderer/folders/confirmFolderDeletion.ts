import type { Folder } from '../../shared/folders/folders'
import { confirmDialog } from '../ui/ConfirmDialog'

export function confirmFolderDeletion({ name }: Folder): Promise<boolean> {
  const question =
    `删除案件夹「${name}」？当事人名册、案件事实、关键日期和期限、填过的文书会一起删掉，找不回来。` +
    '夹内的法条和笔记、磁盘上的卷宗文件不会被删除；笔记里还提到的当事人，发给模型时仍会化名。'
  return confirmDialog(question, '删除')
}
