// Models say that they have stored, moved or deleted something when they haven't. Such an answer is held against what the run has
// done.

import { type AgentRun, cut } from './agentRun'

const DEED_CHARS = 60
const HAS_DONE =
  /(?:(?<![一-龥])|[我现均都]|诉期|期限|日期|开庭|笔记|日程|文书|文件|诉状|草稿|清单|诉求|案由|焦点|事实|案件里)已(?!有)(?:[^，。；\n]|，并){0,40}?/
const DEED =
  /存(?:[入进到好为下](?![^，。；\n]{0,10}账[户号])|(?=[，。；]))|[记写录加][入进到]|记下|记录(?!在案)|记在案件|保存|新[建增]|创建|添加|导出|填[好写]/
const IS_DONE = /[存记填]好了/
/** 已…那次开庭, and 开庭日期已…: of what the program keeps, for other verbs. */
const HAS_DONE_RECORD =
  /(?:(?<![一-龥])我?已(?=[^，。；\n]*(?:期限|开庭|笔记|日程|提醒|诉求|案由|事实))|(?:期限|开庭|笔记|日程|提醒|诉求|案由|事实)[^，。；\n已]{0,8}已)[^，。；\n]{0,30}?/
/** 已把上诉期限存入案件, 笔记已保存, 都记好了, 提醒已设置, but not 被告已将50万元存入原告账户 */
const CLAIMS_DEED = new RegExp(
  `${HAS_DONE.source}(?:${DEED.source})|${IS_DONE.source}|${HAS_DONE_RECORD.source}(?:设[置好]|同步)`,
)
/** 已删除那次开庭, 开庭日期已改为1月12日: no tool does that. */
const CLAIMS_CHANGE = new RegExp(`${HAS_DONE_RECORD.source}(?:删[除掉]|更新|修改|改[为到期]|标记)(?!的)`)

/** What really was done; empty where the answer claims nothing, or all went well. Whether a later step has made good a
 *  failed one, or was another, can't be told. */
export function tellDeeds({ deeds }: Pick<AgentRun, 'deeds'>, answer: string): string {
  const done = deeds.filter(({ outcome }) => outcome === 'success')
  const isTrue = done.length > 0 && done.length === deeds.length
  if (!CLAIMS_CHANGE.test(answer) && (isTrue || !CLAIMS_DEED.test(answer))) return ''
  if (done.length === 0) return '这次没有存入或改动任何内容。'
  const stored = done.map(({ told }) => cut(told.replaceAll('\n', '；'), DEED_CHARS))
  return `这次办成的只有：${stored.join(' ')}`
}
