// The assistant's tools for deadlines and hearings. A model only tells what happened on which day: the deadline engine computes.

import { agentWeekRange } from '../../shared/agent/week'
import { computeDeadlinesByContract, daysUntil } from '../../shared/folders/deadlines'
import { ANCHOR_LABELS } from '../../shared/folders/deadlineTypes'
import { dueLabel } from '../../shared/folders/dueState'
import { type AgentTool, defineTool } from './agentTool'
import { describeCall } from './callPreview'
import {
  areFounded,
  describeDeadline,
  parseAnchors,
  placeInCase,
  prepareKeyDates,
  previewKeyDates,
  quotePeriod,
  suspectPeriod,
  tellDeadline,
  tellWhatStays,
  withState,
} from './keyDates'
import type { AgentToolDeps } from './toolDeps'
import { clampLimit, LIMIT_FIELD, openFolder, page, requireFolder } from './toolHelpers'

const MAX_DEADLINES = 50
const ANCHOR_TYPES = `${JSON.stringify(ANCHOR_LABELS)}。时效因起诉、催告或对方同意履行中断过的，另加 interruptions：[{"date":"…","reason":"…"}]`

export function calListDeadlinesTool(deps: AgentToolDeps): AgentTool {
  const { listDeadlines, now = () => new Date() } = deps
  return defineTool<{ limit: number }>({
    name: 'cal_list_deadlines',
    risk: 'read',
    description: [
      '何时用：查询本周或近期已有期限、开庭安排，默认查全部案件；在案件夹中只查本案。',
      '何时不用：不用于新增期限；新增用 cal_create_deadline。参数：limit 默认 10，最多 50。',
      '返回：近期及逾期未完成事项的日期、案件名、规则和法条出处；今天的在前，明示总数。',
    ].join(''),
    schema: {
      type: 'object',
      properties: { limit: { ...LIMIT_FIELD, description: '返回条数 1–50' } },
      required: [],
    },
    async run({ limit }, { folderId }) {
      if (folderId) openFolder(deps, folderId)
      const { today, start, end } = agentWeekRange(now())
      const { items, total, rest } = listDeadlines(folderId, clampLimit(limit, MAX_DEADLINES))
      const placed = items.map((item) => ({
        ...item,
        inCurrentWeek: start <= item.date && item.date <= end,
        daysFromToday: daysUntil(item.date, today),
        state: dueLabel(item),
      }))
      const found = page(
        '期限与日程',
        { items: placed, total },
        `${rest}。调大 limit 查看更多；逾期事项也会列出`,
        `${folderId ? '本案' : ''}没有未完成的期限，也没有将来的开庭。`,
      )
      const elsewhere = folderId ? listDeadlines(null, 1).total - total : 0
      const hint = elsewhere > 0 ? `这里只有本案的。其他案件另有 ${elsewhere} 项，近期的见工作台。` : ''
      const week =
        `今天${today}；本周起止是${start}至${end}（周一至周日），必须按此判断本周。` +
        '返回的每条记录已按本周归类，不要自行推算星期，已保存日期不应自行重算。'
      return { ...found, digest: week + found.digest + hint, told: found.digest + hint }
    },
  })
}

type AnchorArgs = { anchorsJson: string }

export function calPreviewDeadlineTool(deps: AgentToolDeps): AgentTool {
  const { texts, readFolder } = deps
  return defineTool<AnchorArgs>({
    name: 'cal_preview_deadline',
    risk: 'read',
    description: [
      '何时用：用户只问某个起算日对应的期限到哪天，立即用期限引擎只读计算，不写入案件。',
      '何时不用：用户明确要求保存本案期限时用 cal_create_deadline；已存期限查询用 cal_list_deadlines。',
      '参数：anchorsJson，锚点数组含type/date/basis。返回：到期日、法条出处、推算过程与不确定性；不需要审批。',
    ].join(''),
    schema: {
      type: 'object',
      properties: { anchorsJson: { type: 'string', description: `锚点数组；type键值：${ANCHOR_TYPES}` } },
      required: ['anchorsJson'],
    },
    async run({ anchorsJson }, { folderId }) {
      const folder = folderId ? readFolder(folderId) : null
      const keyDates = parseAnchors(anchorsJson).map((keyDate) => quotePeriod(deps, folder, keyDate))
      const computed = computeDeadlinesByContract(keyDates.map((keyDate) => placeInCase(folder, keyDate)))
      const deadlines = computed.map((deadline) => withState(deps, deadline))
      const lines = deadlines.map(({ rule, due, lawRef, explain }) => `${rule} → ${due}，依据${lawRef}。${explain}`)
      const none = '这些起算日没有对应的法定期限规则，没有写入任何记录。'
      const doubts = keyDates.map((keyDate) => suspectPeriod(texts, folder, keyDate)).filter(Boolean)
      const told = deadlines.map((deadline) => `${tellDeadline(deadline)}。${deadline.explain}`)
      return {
        digest: [...doubts, lines.join('\n') || none].join('\n'),
        told: [...doubts, told.join('\n') || none].join('\n'),
        items: deadlines,
        total: deadlines.length,
        isUnproven: !areFounded(texts, keyDates),
      }
    },
  })
}

export function calCreateDeadlineTool(deps: AgentToolDeps): AgentTool {
  return defineTool<AnchorArgs>({
    name: 'cal_create_deadline',
    risk: 'local_write',
    description: [
      '何时用：用户明确要求把起算日和计算出的期限保存进本案时。',
      '何时不用：只问到哪天用 cal_preview_deadline，只读不写入。**不要自己算期限**——你只提供锚点事实，到期日由代码按法条算；也不要凭记忆写「15 日」这类数字。',
      '参数：anchorsJson 是锚点数组的 JSON 字符串，每项含 type（锚点类型）、date（YYYY-MM-DD）、basis（这个日期的出处）。',
      '返回：算出来的每条期限的规则名、到期日与法条出处。写入前会弹确认卡。',
    ].join(''),
    schema: {
      type: 'object',
      properties: { anchorsJson: { type: 'string', description: `锚点数组，type 必须使用以下键值：${ANCHOR_TYPES}` } },
      required: ['anchorsJson'],
    },
    prepare(args, context) {
      requireFolder(context.folderId)
      const proposed = parseAnchors(args.anchorsJson)
      const folder = openFolder(deps, context.folderId)
      const keyDates = proposed.map((keyDate) => quotePeriod(deps, folder, keyDate))
      return prepareKeyDates(deps, context, { anchorsJson: JSON.stringify(keyDates) }, keyDates)
    },
    preview: async (args, context) =>
      previewKeyDates(
        deps,
        context.folderId,
        describeCall(deps, 'cal_create_deadline', args, context),
        parseAnchors(args.anchorsJson),
      ),
    async run({ anchorsJson }, { folderId }) {
      const folder = openFolder(deps, folderId)
      const keyDates = parseAnchors(anchorsJson)
      const deadlines = deps.createDeadline(folder.id, keyDates).map((deadline) => withState(deps, deadline))
      const old = tellWhatStays(deps, folder, keyDates)
      return {
        digest: (deadlines.map(describeDeadline).join('\n') || '这些锚点没有对应的法定期限规则。') + old,
        told: (deadlines.map(tellDeadline).join('\n') || '已记入案件。这类日期没有对应的法定期限。') + old,
        items: deadlines,
        total: deadlines.length,
        isUnproven: !areFounded(deps.texts, keyDates),
      }
    },
  })
}

export function calExportIcsTool(deps: AgentToolDeps): AgentTool {
  return defineTool({
    name: 'cal_export_ics',
    risk: 'local_write',
    description: [
      '何时用：用户要把本案期限放进系统日历时。',
      '何时不用：期限还没算出来时先用 cal_create_deadline；不要反复导出同一个案子。',
      '参数：无（案件夹由当前上下文决定）。',
      '返回：导出的文件路径与事件条数。导出前会弹确认卡。',
    ].join(''),
    schema: { type: 'object', properties: {}, required: [] },
    prepare(args, { folderId }) {
      openFolder(deps, folderId)
      return { args }
    },
    async run(_args, { folderId }) {
      const { count, path } = await deps.exportIcs(openFolder(deps, folderId).id)
      return { digest: `已导出 ${count} 条日程到 ${path}，双击即可加进系统日历。` }
    },
  })
}
