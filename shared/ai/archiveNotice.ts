// The one wording that tells the user of an answer that was stored before.

import { localTimeString } from '../base/dates'
/** Such as 10 月 14 日 15:02, by the local clock. */
export function formatArchiveMoment(iso: string): string {
  const moment = new Date(iso)
  if (Number.isNaN(moment.getTime())) return '此前'
  return `${moment.getMonth() + 1} 月 ${moment.getDate()} 日 ${localTimeString(moment).slice(-5)}`
}

export function archiveNoticeText(storedAt: string): string {
  return `结果来自 ${formatArchiveMoment(storedAt)} 的本机存档，未重新调用模型；再跑一次即重新生成`
}
