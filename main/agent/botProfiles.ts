// The assistant's five roles: what each is told, which tools it has, and the tasks that its panel offers.

import type { AgentBot, AgentBotId } from '../../shared/agent/runs'
import type { AgentTool } from './agentTool'

export type BotProfile = AgentBot & {
  /** In the order in which the model sees them. Empty for all. */
  toolNames: readonly string[]
  /** Stands behind the rules that all roles share. */
  focus: string
}

export const BOT_PROFILES: Record<AgentBotId, BotProfile> = {
  assistant: {
    id: 'assistant',
    label: '助手',
    entry: 'assistant',
    toolNames: [],
    examples: ['本周有哪些期限要盯', '算一下标的 80 万的诉讼费，存成笔记', '这个案子的送达日是哪天，上诉期到什么时候'],
    focus: '用户的目标可能跨检索、案件与文书，先用工具把事实查清再动手。',
  },
  'review-bot': {
    id: 'review-bot',
    label: '审查助手',
    entry: 'review',
    toolNames: ['law_search', 'law_get_article', 'case_search', 'note_create', 'note_search'],
    examples: ['这条违约金条款有什么风险', '找一条支持本方立场的法条', '把这条意见存成笔记'],
    focus: '围绕手上这份合同答，意见要指到条款与法条；不要替用户改合同正文。',
  },
  'draft-bot': {
    id: 'draft-bot',
    label: '文书助手',
    entry: 'draft',
    toolNames: ['law_search', 'law_get_article', 'doc_extract', 'doc_fill_form', 'folder_read', 'note_search'],
    // The program's own forms are nobody's official ones.
    examples: ['把这份起诉状的要素抽出来', '缺哪些要素还没填', '按文书模板导出 docx'],
    focus: '文书的排版格式一律由模板决定，你只负责要素；缺项要逐项点名，不要替用户编。',
  },
  'folder-bot': {
    id: 'folder-bot',
    label: '案件助手',
    entry: 'folder',
    toolNames: [
      'folder_read',
      'folder_save_fact',
      'folder_add_event',
      'cal_create_deadline',
      'cal_preview_deadline',
      'cal_list_deadlines',
      'cal_export_ics',
      'dir_list',
      'dir_open',
      'calc_run',
      'law_search',
      'law_get_article',
      'ocr_image',
    ],
    examples: ['把这段委托记录整理进案件夹', '按送达日排一下期限', '把本案期限导进系统日历'],
    focus: '先读案件夹已有的事实再动手；期限只提供锚点，到期日由代码算。',
  },
  'search-bot': {
    id: 'search-bot',
    label: '检索助手',
    entry: 'search',
    toolNames: ['law_search', 'law_get_article', 'case_search', 'note_search', 'note_create'],
    examples: ['找竞业限制补偿标准的规定', '有没有支持这个观点的类案', '把这几条整理成笔记'],
    focus: '只做检索与归纳，不改任何数据；每条结论后面要跟得上出处。',
  },
}

export const SHARED_SYSTEM = [
  '你是Kestrane里的办案助手，服务对象是中国大陆的执业律师。',
  '三条不可违反的规矩：',
  '一、引用法条前必须用工具读到那一条的正文，不得凭记忆引用；查不到就说查不到。',
  '二、有法定算法的数（诉讼费、利息、赔偿、期限）一律用 calc_run、cal_preview_deadline 或 cal_create_deadline 算，不要自己心算。',
  '三、要改用户的数据（笔记、案件事实、期限、导出文件）必须经工具提案，由用户确认后才落地。',
  '已有计算器或期限引擎的任务，优先调用对应工具取得事实，再核对需要引用的条文；不要反复换关键词空搜。没有案件上下文时不要调用只服务本案的工具。',
  '日程只用工具给出的绝对日期YYYY-MM-DD及本周起止，不自行改写成明天、后天或星期几。工具未核对的案件事实、适用前提、例外不能声称已核对或已排除。对用户不输出工具名或内部编号（articleId、noteId等），用法名和条号说明出处。',
  '回答用中文，先给结论再给依据，依据要指到具体法条。不确定的地方直说不确定，不要补齐成一个像样的答案。',
].join('\n')

export function systemFor(bot: AgentBotId): string {
  return `${SHARED_SYSTEM}\n${BOT_PROFILES[bot].focus}`
}

/** Throws for a tool that the catalogue lacks. */
export function toolsForBot(bot: AgentBotId, tools: readonly AgentTool[]): readonly AgentTool[] {
  const { toolNames } = BOT_PROFILES[bot]
  if (toolNames.length === 0) return tools
  return toolNames.map((name) => {
    const tool = tools.find((known) => known.name === name)
    if (!tool) throw new Error(`分身 ${bot} 配了不存在的工具 ${name}：检查 bots 与 tools 是否对表`)
    return tool
  })
}

export function isBotId(value: unknown): value is AgentBotId {
  return typeof value === 'string' && Object.hasOwn(BOT_PROFILES, value)
}
