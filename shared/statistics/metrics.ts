// Everything that the usage statistics may record. Only metadata: no field can hold a text of the user's, a name, a path or
// an error message. What isn't listed here never leaves the machine.

import { FEATURE_KEYS } from '../app/features'

export type EventFieldSpec = {
  name: string
  type: 'string' | 'number' | 'boolean' | 'enum'
  /** What an "enum" may be. */
  values?: readonly string[]
  optional?: boolean
}

export type EventSpec = {
  name: string
  /** For people: never sent or shown. */
  when: string
  fields: readonly EventFieldSpec[]
}

const TASK_VALUES = [
  'qa',
  'review',
  'digest',
  'bundle',
  'draft',
  'rewrite',
  'search',
  'ocr',
  'extract',
  'assistant',
] as const
const TIER_VALUES = ['fast', 'deep', 'long'] as const

/** Not just any text: an address can hold a client's name. */
const ROUTE_PATTERNS = [
  ...['/', '/laws', '/law/:id', '/article/:id', '/cases', '/case/:id', '/gazette-case/:id', '/compare', '/search'],
  ...['/notes', '/folders', '/folder/:id', '/forms/:id', '/drafts', '/digest', '/skills', '/review', '/qa', '/trash'],
  '/settings',
]

export type AiTaskName = (typeof TASK_VALUES)[number]

const TASK_FIELDS: EventFieldSpec[] = [
  { name: 'task', type: 'enum', values: TASK_VALUES },
  { name: 'tier', type: 'enum', values: TIER_VALUES, optional: true },
]

export const TELEMETRY_EVENTS: readonly EventSpec[] = [
  { name: 'app_launch', when: '主进程启动完成；重置标识后也记一次', fields: [] },
  { name: 'session_start', when: '一段使用开始：距上次活动超过 30 分钟后再次操作', fields: [] },
  {
    name: 'session_end',
    when: '一段使用结束：超过 30 分钟没有活动，或程序退出',
    fields: [{ name: 'duration_ms', type: 'number' }],
  },
  {
    name: 'page_view',
    when: '页面切换；只记路由样式，不含编号与查询',
    fields: [{ name: 'route', type: 'enum', values: ROUTE_PATTERNS }],
  },
  {
    name: 'law_read',
    when: '打开法规或法条的阅读页',
    fields: [{ name: 'law_id', type: 'string', optional: true }],
  },
  {
    name: 'search',
    when: '在快速查找或高级检索里检索一次',
    fields: [
      { name: 'scope', type: 'enum', values: ['palette', 'advanced', 'facts'] },
      { name: 'hit_count', type: 'number' },
    ],
  },
  { name: 'note_create', when: '新建了一条笔记', fields: [] },
  { name: 'folder_create', when: '新建了一个案件夹', fields: [] },
  { name: 'folder_open_dir', when: '从案件夹跳到绑定的本机目录', fields: [] },
  { name: 'ai_task_start', when: '一次 AI 任务开始', fields: TASK_FIELDS },
  {
    name: 'ai_task_done',
    when: '一次 AI 任务正常结束',
    fields: [...TASK_FIELDS, { name: 'duration_ms', type: 'number' }],
  },
  {
    name: 'ai_task_fail',
    when: '一次 AI 任务失败；原因只记类别，不记报错文字',
    fields: [
      ...TASK_FIELDS,
      { name: 'duration_ms', type: 'number' },
      { name: 'reason', type: 'enum', values: ['network', 'upstream', 'canceled', 'other'], optional: true },
    ],
  },
  {
    name: 'region_pack_download',
    when: '补齐整省结束，成功、失败、取消都只记一次',
    fields: [
      { name: 'province', type: 'string' },
      { name: 'result', type: 'enum', values: ['ok', 'failed', 'canceled'] },
      { name: 'law_count', type: 'number', optional: true },
    ],
  },
  {
    name: 'skill_used',
    when: '一个技能用了一次；从文件导入的只记 import',
    fields: [{ name: 'skill_id', type: 'string' }],
  },
  {
    name: 'form_convert',
    when: '把一份已有文书填进了要素式表格',
    fields: [
      { name: 'form_type', type: 'string' },
      { name: 'filled_ratio', type: 'number' },
    ],
  },
  {
    name: 'deadline_create',
    when: '一条算出的期限写进案件夹；只记规则编号',
    fields: [{ name: 'rule', type: 'string' }],
  },
  { name: 'calendar_export', when: '导出了案件夹的日历文件', fields: [] },
  { name: 'sync_push', when: '一次同步至少上传了一个对象', fields: [{ name: 'kind', type: 'string' }] },
  { name: 'sync_pull', when: '一次同步至少取回了一个对象', fields: [{ name: 'kind', type: 'string' }] },
  {
    name: 'exp_exposure',
    when: '用户在这次运行里第一次看到实验的某个版本',
    fields: [
      { name: 'exp_id', type: 'string' },
      { name: 'variant', type: 'string' },
    ],
  },
  { name: 'update_done', when: '升级后第一次启动', fields: [{ name: 'version', type: 'string' }] },
  {
    name: 'ocr_run',
    when: '一次文字识别',
    fields: [
      { name: 'engine', type: 'enum', values: ['local', 'cloud'] },
      { name: 'pages', type: 'number', optional: true },
    ],
  },
  {
    name: 'onboarding_step',
    when: '上手清单的一步改变了状态',
    fields: [
      { name: 'step', type: 'string' },
      { name: 'done', type: 'boolean' },
    ],
  },
  {
    name: 'feature_discover',
    when: '第一次打开一项功能；via 说明从哪里来',
    fields: [
      { name: 'feature', type: 'enum', values: FEATURE_KEYS },
      { name: 'via', type: 'enum', values: ['sidebar', 'palette', 'empty_state', 'update', 'onboarding'] },
    ],
  },
]

const EVENT_BY_NAME = new Map(TELEMETRY_EVENTS.map((event) => [event.name, event]))

export function eventSpec(name: string): EventSpec | undefined {
  return EVENT_BY_NAME.get(name)
}

/** Null for an event as the dictionary has it, else the reason for refusing it. */
export function validateEvent(name: string, props: Record<string, unknown> = {}): string | null {
  const spec = eventSpec(name)
  if (!spec) return `没有这个事件：${name}（新事件要先进 src/shared/metrics 的字典）`
  const undeclared = Object.keys(props).find((key) => !spec.fields.some((field) => field.name === key))
  if (undeclared !== undefined) return `${name} 不该带字段 ${undeclared}`
  for (const field of spec.fields) {
    const fault = findFieldFault(field, props[field.name])
    if (fault) return `${name}${fault}`
  }
  return null
}

const TYPE_NAMES = { number: '数字', boolean: '布尔', string: '字符串', enum: '字符串' }

function findFieldFault({ name, type, values = [], optional }: EventFieldSpec, value: unknown): string | null {
  if (value === undefined) return optional ? null : ` 缺字段 ${name}`
  if (typeof value !== (type === 'enum' ? 'string' : type)) return `.${name} 应是${TYPE_NAMES[type]}`
  if (type === 'enum' && !values.includes(value as string)) {
    return `.${name} 取值 ${value} 不在枚举里（可选值：${values.join('、')}）`
  }
  return null
}

/** A label's first words name the task. */
const TASK_OF_LABEL: [label: string, task: AiTaskName | 'probe'][] = [
  ['连接测试', 'probe'],
  ['法库问答', 'qa'],
  ['合同审查', 'review'],
  ['文书解读', 'digest'],
  ['法条对照', 'digest'],
  ['法条解读', 'digest'],
  ['卷宗', 'bundle'],
  ['案件夹归纳', 'bundle'],
  ['文书起草', 'draft'],
  ['文书改写', 'rewrite'],
  ['草稿对话', 'rewrite'],
  ['案例检索', 'search'],
  ['案情检索', 'search'],
  ['截图识字', 'ocr'],
]

/** The task of a model request's label. "probe", a connection test, is no task and isn't recorded. */
export function taskFromFeature(label: string): AiTaskName | 'probe' {
  return TASK_OF_LABEL.find(([beginning]) => label.trim().startsWith(beginning))?.[1] ?? 'review'
}

/** Real work: whoever does one of these in a week counts as active, not who merely starts the program. */
export const CORE_ACTION_EVENTS = ['law_read', 'note_create', 'folder_open_dir', 'ai_task_done', 'deadline_create']

export function isCoreAction(name: string): boolean {
  return CORE_ACTION_EVENTS.includes(name)
}

export type FunnelStep = {
  id: string
  label: string
  events: readonly string[]
  times?: number
  windowDays?: number
  windowStartDays?: number
}

export const ACTIVATION_FUNNEL: readonly FunnelStep[] = [
  { id: 'launch', label: '首次启动', events: ['app_launch'] },
  { id: 'first_core', label: '首次核心动作', events: CORE_ACTION_EVENTS },
  { id: 'habit', label: '首周 3 次核心动作', events: CORE_ACTION_EVENTS, times: 3, windowDays: 7 },
  { id: 'w2', label: '次周仍在用', events: CORE_ACTION_EVENTS, windowStartDays: 7, windowDays: 14 },
]

/** By the `feature` of "feature_discover". */
export const FEATURE_FUNNEL_STEPS = ['discover', 'first_use', 'reuse_w2'] as const

/** Weeks and days are cut by the clock of the users, not by UTC. */
export const RETENTION_COHORT = { unit: 'week', weekStartsOn: 1, weeks: 4, utcOffsetHours: 8 } as const
export const DAILY_RETENTION_DAYS = [1, 7, 30] as const

export type MetricDefinition = { id: string; label: string; numerator: string; denominator: string; excludes: string }

export const METRIC_DEFINITIONS: readonly MetricDefinition[] = [
  {
    id: 'wau_working',
    label: '周活跃办案用户（北极星指标）',
    numerator: `当周至少有一次核心动作（${CORE_ACTION_EVENTS.join(' / ')}）的匿名标识数`,
    denominator: '无，绝对数',
    excludes: '开发与自测安装（运营方排除名单上的标识）',
  },
  {
    id: 'activation_first_core',
    label: '激活率：首次启动到首次核心动作',
    numerator: '首次启动后 7 天内有核心动作的标识数',
    denominator: '首次启动落在统计期内的标识数',
    excludes: '同一标识反复启动只算一次',
  },
  {
    id: 'retention_w2',
    label: '次周留存',
    numerator: '首次启动那一周之后的第二周有核心动作的标识数',
    denominator: '该批次的标识数',
    excludes: '不满两周的批次不出数，而不是出一个偏低的数',
  },
  {
    id: 'ai_done_rate',
    label: 'AI 任务完成率',
    numerator: 'ai_task_done 次数',
    denominator: 'ai_task_start 次数',
    excludes: '原因为 canceled 的失败两边都不计',
  },
  {
    id: 'folder_penetration',
    label: '案件夹渗透率',
    numerator: '当周有 folder_create 或 folder_open_dir 的标识数',
    denominator: '当周活跃的标识数',
    excludes: '开发与自测安装（运营方排除名单上的标识）',
  },
]
