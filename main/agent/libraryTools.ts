// The assistant's tools for the law library and the user's notes.

import { describeDoubts } from '../../shared/ai/doubts'
import { archivedLabel, LAW_STATUS_LABELS } from '../../shared/library/lawStatus'
import type { LawStatus } from '../../shared/library/laws'
import { writeAsNote } from '../../shared/notes/writeAsNote'
import { type AgentTool, defineTool, ToolFault } from './agentTool'
import type { AgentToolDeps } from './toolDeps'
import { clampLimit, LIMIT_FIELD, page } from './toolHelpers'

const MAX_HITS = 30
const LIMIT = { ...LIMIT_FIELD, description: '返回条数，1–30' }

type Search = { query: string; limit: number }

export function lawSearchTool({ searchLaws }: AgentToolDeps): AgentTool {
  return defineTool<Search>({
    name: 'law_search',
    risk: 'read',
    description: [
      '何时用：要找某条法律规定、或不确定哪部法管这件事时，用关键词检索本地法库的法条正文。',
      '何时不用：已经知道法条 id 时用 law_get_article 取全文；找判例用 case_search；检索地方性法规前要先确认用户已把该省法规上架。',
      '参数：query 是检索词（中文关键词，别写整句问句）；limit 最多返回几条，默认 10、上限 30。',
      '返回：命中总数 + 前若干条的法名、条号与正文片段，每条带 articleId；总数超过返回条数时会告诉你怎么取下一页。',
    ].join(''),
    schema: {
      type: 'object',
      properties: {
        query: { type: 'string', description: '中文关键词，如「竞业限制 补偿」' },
        limit: LIMIT,
      },
      required: ['query'],
    },
    async run({ query, limit }) {
      const { items, total } = searchLaws(query, clampLimit(limit, MAX_HITS))
      const articles = items.map((item) => ({
        ...item,
        status: LAW_STATUS_LABELS[item.status as LawStatus] ?? item.status,
      }))
      return page(
        '法条检索',
        { items: articles, total },
        '换更具体的关键词再检索一次，或用 law_get_article 取某一条的全文',
      )
    },
  })
}

export function lawGetArticleTool({ findArticleId, getArticle }: AgentToolDeps): AgentTool {
  return defineTool<{ articleId: string }>({
    name: 'law_get_article',
    risk: 'read',
    description: [
      '何时用：拿到 articleId 后要读这一条的完整正文（引用法条前必须读全文核对）。',
      '何时不用：还不知道 articleId 时先用 law_search；不要用它来逐条遍历一部法规。',
      '参数：articleId 是 law_search 返回的法条 id。',
      '返回：法名、条号与该条全文。',
    ].join(''),
    schema: {
      type: 'object',
      properties: { articleId: { type: 'string', description: '法条 id，如 civil-code-0577' } },
      required: ['articleId'],
    },
    async run({ articleId }) {
      const knownId = findArticleId(articleId)
      const article = knownId && getArticle(knownId)
      if (!article) throw unknownArticle(articleId)
      const { lawTitle, displayNumber, text, status } = article
      const archived = archivedLabel(status)
      const warning = archived ? `（${archived}，不能当作现行规定引用）` : ''
      return { digest: `《${lawTitle}》${displayNumber}${warning}：${text}` }
    },
  })
}

export function caseSearchTool({ searchCases }: AgentToolDeps): AgentTool {
  return defineTool<Search>({
    name: 'case_search',
    risk: 'read',
    description: [
      '何时用：要找类案、指导案例或公报案例支持某个观点时。',
      '何时不用：找法条用 law_search；案例只能用来佐证，不能代替法条依据。',
      '参数：query 是案情关键词；limit 默认 10、上限 30。',
      '返回：命中总数 + 案例 id、标题、法院与裁判要点摘要。',
    ].join(''),
    schema: {
      type: 'object',
      properties: { query: { type: 'string', description: '案情关键词' }, limit: LIMIT },
      required: ['query'],
    },
    run: async ({ query, limit }) =>
      page('案例检索', searchCases(query, clampLimit(limit, MAX_HITS)), '换关键词再检索一次'),
  })
}

type NoteSearch = Search & { otherCases: boolean }

export function noteSearchTool({ searchNotes }: AgentToolDeps): AgentTool {
  const find = ({ query, limit, otherCases }: NoteSearch, folderId: string | null) =>
    searchNotes(query, { limit: clampLimit(limit, MAX_HITS), folderId, otherCases })
  return defineTool<NoteSearch>({
    name: 'note_search',
    risk: 'read',
    description: [
      '何时用：回答前先看用户自己记过什么——他的笔记比通用说法更贴他的执业习惯。',
      '何时不用：找法条用 law_search，找案件事实用 folder_read。',
      '参数：query 是关键词；limit 默认 10、上限 30。',
      '返回：命中总数 + 笔记 id、标题与片段。',
    ].join(''),
    schema: {
      type: 'object',
      properties: {
        query: { type: 'string', description: '关键词' },
        limit: LIMIT,
        otherCases: {
          type: 'boolean',
          description:
            '默认 false，查本案的笔记和不属于任何案件的笔记；true 只查其他案件的笔记，要用户逐次同意，用户提出时才用',
          default: false,
        },
      },
      required: ['query'],
    },
    /** Another client's notes leave for the model only when the user has seen which. */
    prepare(args, { folderId }) {
      const isAsked = args.otherCases && find(args, folderId).items.length > 0
      return isAsked ? { args, risk: 'egress' } : { args }
    },
    async preview(args, { folderId }) {
      const notes = find(args, folderId).items
      return {
        title: '查看其他案件的笔记',
        before: '',
        after: notes.map(({ title, cases }) => `案件「${cases.join('」「')}」：${title}`).join('\n'),
        note: '允许后，这些笔记里相关的片段会交给模型。',
      }
    },
    async run(args, { folderId }) {
      const { items, total } = find(args, folderId)
      const notes = items.map(({ noteId, title, snippet }) => ({ noteId, title, snippet }))
      const found = page('笔记检索', { items: notes, total }, '换关键词再检索一次')
      const elsewhere = args.otherCases ? 0 : find({ ...args, otherCases: true }, folderId).total
      if (elsewhere === 0) return found
      const hint = `另有 ${elsewhere} 条在其他案件的笔记里，没有查看。`
      return { ...found, digest: found.digest + hint, told: (found.told ?? found.digest) + hint }
    },
  })
}

export function noteCreateTool({ createNote, findArticleId, nameArticle, texts }: AgentToolDeps): AgentTool {
  return defineTool<{ title: string; content: string; articleId?: string }>({
    name: 'note_create',
    risk: 'local_write',
    description: [
      '何时用：用户要把一段结论、一个计算结果或一条检索发现存成笔记时。',
      '何时不用：不要替用户总结存档——没明确要求就别写；案件事实用 folder_save_fact。',
      '参数：title 是笔记标题；content 是正文（Markdown）；articleId 可选，挂到某条法条下。',
      '返回：新建笔记的 id。写入前会弹确认卡。',
    ].join(''),
    schema: {
      type: 'object',
      properties: {
        title: { type: 'string', description: '笔记标题' },
        content: { type: 'string', description: '正文，Markdown' },
        articleId: { type: 'string', description: '可选，挂到这条法条下' },
      },
      required: ['title', 'content'],
    },
    prepare(args) {
      const articleId = args.articleId && findArticleId(args.articleId)
      if (args.articleId && !articleId) throw unknownArticle(args.articleId)
      const content = writeAsNote(args.content)
      const unfounded = texts.findUnfounded(`${args.title}\n${content}`, 'text')
      return {
        args: { ...args, content, articleId },
        caution: describeDoubts(unfounded),
        isDoubtful: unfounded.length > 0,
      }
    },
    preview: async ({ title, content, articleId }) => ({
      title: `新建笔记「${title}」`,
      before: '',
      // The card shows plain text.
      after: content.replaceAll('**', ''),
      note: `确认后新增这一篇笔记，不改动其他笔记。${articleId ? `它会挂到${nameArticle(articleId)}下。` : ''}`,
    }),
    run: async ({ title, content, articleId }) => {
      const noteId = createNote(title, content, articleId || null)
      if (!noteId) return { digest: `已有同样的笔记「${title}」，没有重复添加。`, isUnproven: true }
      return { digest: `已存为笔记「${title}」。`, items: [{ noteId }], isUnproven: true }
    },
  })
}

function unknownArticle(articleId: string): Error {
  return new ToolFault(
    `本地法库里没有 ${articleId} 这一条。先用 law_search 拿一个有效的 articleId，不要凭记忆引用条文`,
    '没有找到模型要的这一条。',
  )
}
