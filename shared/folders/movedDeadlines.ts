// What became of a case's deadlines when something else was said of the case: its name, its number and its cause tell which periods
// hold. Without the word 诈骗 in its title the appeal of 陈某诈骗案 has fifteen days, not ten.

import type { FolderEvent } from './folders'

type Event = Pick<FolderEvent, 'id' | 'kind' | 'anchorId' | 'title' | 'date'>

/** Of the key dates that were there before. Empty when all deadlines are as they were. */
export function tellMovedDeadlines(before: readonly Event[], after: readonly Event[]): string {
  const isStarted = ({ kind, anchorId }: Event) => kind === 'deadline' && before.some(({ id }) => id === anchorId)
  const name = ({ title, date }: Event) => `${title} ${date}`
  const news = after.filter(isStarted).flatMap((event) => {
    const old = before.find(({ id }) => id === event.id)
    if (!old) return `新增${name(event)}`
    return name(old) === name(event) ? [] : `${name(old)} 变为${name(event)}`
  })
  const gone = before.filter((event) => isStarted(event) && !after.some(({ id }) => id === event.id))
  const changes = [...news, ...gone.map((event) => `${name(event)} 不再列出`)]
  return changes.length > 0 ? `期限随案情重算：${changes.join('；')}。请核对，不对的话在「关键日期」里改` : ''
}
