// The assistant's tools for the case at hand: what its folder knows, and the files bound to it. The case is always that of
// the run; no argument can name another.

import { describeDoubts } from '../../shared/ai/doubts'
import { ANCHOR_LABELS, type AnchorType } from '../../shared/folders/deadlineTypes'
import { tellMovedDeadlines } from '../../shared/folders/movedDeadlines'
import { type AgentTool, defineTool, ToolFault } from './agentTool'
import { describeCall } from './callPreview'
import { anchorLabel, checkToolDate, prepareKeyDates, previewKeyDates, quotePeriod, tellWhatStays } from './keyDates'
import type { AgentToolDeps, ReadFolder } from './toolDeps'
import { clampLimit, LIMIT_FIELD, openFolder, page, requireFolder } from './toolHelpers'

const MAX_FILES = 50

export function folderReadTool({ readFolder }: AgentToolDeps): AgentTool {
  return defineTool({
    name: 'folder_read',
    risk: 'read',
    description: [
      '何时用：回答与当前案件有关的问题前，先读一遍案件夹里已有的事实（当事人、锚点日期、归纳）。',
      '何时不用：用户问的是一般法律问题、不涉及具体案件时；要看期限列表用 cal_create_deadline 之前先读这里的锚点。',
      '参数：无（案件夹由当前上下文决定，不用也不能由你指定）。',
      '返回：案件名、归纳摘要、已记录事实、起算日和期限事件的日期与出处，以及事件条数。',
    ].join(''),
    schema: { type: 'object', properties: {}, required: [] },
    async run(_args, { folderId }) {
      const folder = readFolder(requireFolder(folderId))
      if (!folder) {
        throw new ToolFault(
          '这个案件夹读不出来，可能已被删除。让用户确认后再继续',
          '这个案件夹读不出来，可能已被删除。',
        )
      }
      const { facts, events } = folder
      const items = [
        ...facts.map((fact) => ({ recordType: 'fact', ...fact })),
        ...events.map((event) => ({ recordType: 'event', ...event })),
      ]
      return { digest: describeFolder(folder), items, total: items.length }
    },
  })
}

function describeFolder({ name, summary, facts, eventCount }: ReadFolder): string {
  const listed = facts.map(({ field, value }) => `${field}：${value}`).join('；')
  const known = `已记录事实 ${facts.length} 项${listed && `（${listed}）`}`
  return `案件「${name}」：${summary || '没有填写说明'}。${known}，时间线 ${eventCount} 条。`
}

type FactArgs = { field: string; value: string; source: string }

/** `fields`: what a model may tell in its own words. Numbers, names and dates come from rules or from the user. */
export function folderSaveFactTool(deps: AgentToolDeps, fields: readonly string[]): AgentTool {
  return defineTool<FactArgs>({
    name: 'folder_save_fact',
    risk: 'local_write',
    description: [
      '何时用：从材料里整理案由、诉求、争议焦点等叙述性事实，且用户明确要求记录时。',
      '何时不用：不确定、推测或未要求的内容一律不写；姓名证件号金额日期等确定性字段走本机规则抽取与速记确认，不得用本工具改写。',
      '参数：field 是字段名；value 是取值；source 是原文出处片段（必填，供人核对）。',
      '返回：是否写入成功。写入前会弹确认卡给用户过目。',
    ].join(''),
    schema: {
      type: 'object',
      properties: {
        field: { type: 'string', description: '叙述性字段，如「诉求」「案由」', enum: fields },
        value: { type: 'string', description: '取值' },
        source: { type: 'string', description: '原文出处片段，供用户点开核对' },
      },
      required: ['field', 'value', 'source'],
    },
    prepare(args, { folderId }) {
      const { field, value, source } = args
      const { facts } = openFolder(deps, folderId)
      if (facts.some((fact) => fact.field === field && fact.value === value.trim())) {
        return { args, result: { digest: `本案已有「${field}：${value}」，没有重复添加。` } }
      }
      const unfounded = deps.texts.findUnfounded(`${value}\n${source}`, 'fact')
      return { args, caution: describeDoubts(unfounded), isDoubtful: unfounded.length > 0 }
    },
    async preview({ field, value, source }, { folderId }) {
      const { name, facts } = openFolder(deps, folderId)
      const stored = listValues(facts, field)
      return {
        title: `案件「${name}」的${field}`,
        before: stored.join('；'),
        after: [...new Set([...stored, value])].join('；'),
        note: `出处：${source}。确认后新增这项事实；已有不同取值会保留。`,
      }
    },
    async run({ field, value, source }, { folderId }) {
      const { id, facts, events } = openFolder(deps, folderId)
      deps.saveFolderFact(id, field, value, source)
      const moved = tellMovedDeadlines(events, openFolder(deps, id).events)
      // Who has corrected something must hear that the old words still stand, since no tool deletes them.
      const old = listValues(facts, field).join('；')
      const stays = old && `原有的「${old}」仍在，如果是更正，请到「记录」里删掉旧的。`
      return { digest: `已记下「${field}：${value}」。${stays}${moved && `${moved}。`}`, isUnproven: true }
    },
  })
}

function listValues(facts: ReadFolder['facts'], field: string): string[] {
  return facts.filter((fact) => fact.field === field).map(({ value }) => value)
}

export function folderAddEventTool(deps: AgentToolDeps): AgentTool {
  const toKeyDates = ({ kind, date, note = '' }: EventArgs) => [{ type: kind, date, basis: note }]
  return defineTool<EventArgs>({
    name: 'folder_add_event',
    risk: 'local_write',
    description: [
      '何时用：用户明确要求把开庭或法定起算日记入时间线时。',
      '何时不用：期限不要用它写——期限由 cal_create_deadline 按法条算，手写的期限没有出处也不会提醒。',
      '参数：kind 是事件类型；date 是 YYYY-MM-DD；note 是一句说明。',
      '返回：是否写入成功。写入前会弹确认卡。',
    ].join(''),
    schema: {
      type: 'object',
      properties: {
        kind: {
          type: 'string',
          description: `锚点类型：${JSON.stringify(ANCHOR_LABELS)}`,
          enum: Object.keys(ANCHOR_LABELS),
        },
        date: { type: 'string', description: '日期，YYYY-MM-DD' },
        note: { type: 'string', description: '一句说明' },
      },
      required: ['kind', 'date'],
    },
    prepare(args, context) {
      requireFolder(context.folderId)
      checkToolDate('date', args.date)
      const folder = openFolder(deps, context.folderId)
      const keyDates = toKeyDates(args).map((keyDate) => quotePeriod(deps, folder, keyDate))
      const [note] = keyDates.flatMap(({ basis }) => basis || [])
      return prepareKeyDates(deps, context, note ? { ...args, note } : args, keyDates)
    },
    preview: async (args, context) =>
      previewKeyDates(deps, context.folderId, describeCall(deps, 'folder_add_event', args, context), toKeyDates(args)),
    async run({ kind, date, note = '' }, { folderId }) {
      const folder = openFolder(deps, folderId)
      checkToolDate('date', date)
      deps.addFolderEvent(folder.id, kind, date, note)
      const old = tellWhatStays(deps, folder, toKeyDates({ kind, date, note }))
      const told = `已记入时间线：${date} ${anchorLabel(kind)}。${old}`
      return { digest: `已记入时间线：${date} ${kind}。${old}`, told, isUnproven: true }
    },
  })
}

type EventArgs = { kind: AnchorType; date: string; note?: string }

export function dirListTool({ listDir }: AgentToolDeps): AgentTool {
  return defineTool<{ limit: number }>({
    name: 'dir_list',
    risk: 'read',
    description: [
      '何时用：要知道这个案子绑定目录里有哪些材料文件时。',
      '何时不用：它**只看文件名不读内容**，要读内容得让用户先导入；没绑定目录时先让用户绑。',
      '参数：limit 默认 10、上限 50。',
      '返回：文件名、扩展名与修改时间，外加总数。',
    ].join(''),
    schema: {
      type: 'object',
      properties: { limit: { ...LIMIT_FIELD, description: '返回条数，1–50' } },
      required: [],
    },
    async run({ limit }, { folderId }) {
      const found = listDir(requireFolder(folderId), clampLimit(limit, MAX_FILES))
      return page(
        '绑定目录',
        found,
        '调大 limit 看更多，或让用户直接打开目录',
        '这个案子没有绑定目录，或者目录里没有文件。',
      )
    },
  })
}

export function dirOpenTool({ findPath, openDir }: AgentToolDeps): AgentTool {
  return defineTool<{ targetPath: string }>({
    name: 'dir_open',
    risk: 'local_write',
    description: [
      '何时用：用户说「打开那个文件夹／在 Finder 里给我看看」时。',
      '何时不用：只是想知道有哪些文件时用 dir_list——不要为了查看内容而弹窗口打扰用户。',
      '参数：targetPath 是目录或文件的绝对路径，来自 dir_list 或案件夹绑定信息。',
      '返回：是否打开成功。打开前会弹确认卡。',
    ].join(''),
    schema: {
      type: 'object',
      properties: { targetPath: { type: 'string', description: '绝对路径' } },
      required: ['targetPath'],
    },
    prepare: ({ targetPath }, { folderId }) => ({ args: { targetPath: findPath(targetPath, folderId) } }),
    async run({ targetPath }) {
      await openDir(targetPath)
      return { digest: `已在文件管理器里打开 ${targetPath}。` }
    },
  })
}
