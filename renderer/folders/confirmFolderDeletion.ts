import type { Folder } from '../../shared/folders/folders'
import { confirmDialog } from '../ui/ConfirmDialog'

export function confirmFolderDeletion(folder: Folder): Promise<boolean> {
  const { name, factCount, dateCount, articleCount, noteCount, fileCount } = folder
  const lost = [
    '当事人名册',
    factCount > 0 && `${factCount} 条案件事实`,
    dateCount > 0 && `${dateCount} 个关键日期和期限`,
    '填过的文书',
  ]
  const kept = [
    articleCount > 0 && `${articleCount} 条法条`,
    noteCount > 0 && `${noteCount} 条笔记`,
    fileCount > 0 && `磁盘上的 ${fileCount} 个卷宗文件`,
  ]
  const keptNames = kept.filter(Boolean).join('、')
  const question =
    `删除案件夹「${name}」？${lost.filter(Boolean).join('、')}会一起删掉，找不回来。` +
    (keptNames && `夹内的 ${keptNames}不会被删除。`) +
    '笔记、其他案件的卷宗文件里可能还提到的当事人，发给模型时仍会化名。'
  return confirmDialog(question, '删除')
}
