// All that the assistant can do, in the order in which a model reads it. There is no tool that reaches the web.

import { TOOL_LIMIT, TOOL_NAMESPACES } from '../../shared/agent/tools'
import { HIDDEN_WORD } from '../../shared/privacy/maskTermLists'
import { SHORTHAND_TEMPLATES } from '../../shared/questions/shorthandPrompts'
import { builtinSkillPackages } from '../skills/builtinSkillPackages'
import { type AgentTool, ToolFault } from './agentTool'
import { describeCall } from './callPreview'
import { calCreateDeadlineTool, calExportIcsTool, calListDeadlinesTool, calPreviewDeadlineTool } from './deadlineTools'
import { calcRunTool, docExtractTool, docFillFormTool, ocrImageTool } from './documentTools'
import { dirListTool, dirOpenTool, folderAddEventTool, folderReadTool, folderSaveFactTool } from './folderTools'
import { caseSearchTool, lawGetArticleTool, lawSearchTool, noteCreateTool, noteSearchTool } from './libraryTools'
import type { AgentToolDeps } from './toolDeps'

/** Throws when the table breaks its own rules. It uses no port: the tools may also be built to read what they say. */
export function buildTools(deps: AgentToolDeps): AgentTool[] {
  const tools = [
    calListDeadlinesTool(deps),
    lawSearchTool(deps),
    lawGetArticleTool(deps),
    caseSearchTool(deps),
    folderReadTool(deps),
    folderSaveFactTool(deps, listNarrativeFields()),
    folderAddEventTool(deps),
    noteCreateTool(deps),
    noteSearchTool(deps),
    calcRunTool(deps, deps.calculatorSkills?.() ?? listBuiltinSkills()),
    docExtractTool(deps),
    docFillFormTool(deps),
    calPreviewDeadlineTool(deps),
    calCreateDeadlineTool(deps),
    calExportIcsTool(deps),
    dirListTool(deps),
    dirOpenTool(deps),
    ocrImageTool(deps),
  ].map((tool) => rememberResults(tool.risk === 'read' ? tool : guardWriting(tool, deps), deps))
  assertToolSetSane(tools)
  return tools
}

export function assertToolSetSane(tools: readonly Pick<AgentTool, 'name'>[]): void {
  if (tools.length > TOOL_LIMIT) {
    throw new Error(`工具数 ${tools.length} 超过上限 ${TOOL_LIMIT}：合并职责重叠的，别靠加工具解决问题`)
  }
  const names = new Set<string>()
  for (const { name } of tools) {
    if (names.has(name)) throw new Error(`工具名重复：${name}`)
    names.add(name)
    const [namespace = ''] = name.split('_')
    if (!TOOL_NAMESPACES.some((known) => known === namespace)) {
      throw new Error(`工具 ${name} 的命名空间 ${namespace} 不在册，可选：${TOOL_NAMESPACES.join('、')}`)
    }
  }
}

/** What the program has found or computed may stand in what the model writes afterwards. */
function rememberResults(tool: AgentTool, deps: AgentToolDeps): AgentTool {
  return {
    ...tool,
    async run(args, context) {
      const result = await tool.run(args, context)
      const { digest, told = digest, items, isUnproven } = result
      // When something was stored is no fact of the case.
      const withoutMoments = (name: string, value: unknown) => (name.endsWith('At') ? undefined : value)
      if (!isUnproven) deps.texts.addResult([digest, told, JSON.stringify(items ?? [], withoutMoments)].join('\n'))
      return result
    },
  }
}

/** Whatever does more than read has a preview, and stores no text with a hole in it. */
function guardWriting(tool: AgentTool, deps: AgentToolDeps): AgentTool {
  return {
    ...tool,
    prepare(args, context) {
      const [hole] = HIDDEN_WORD.exec(JSON.stringify(args)) ?? []
      if (hole) {
        throw new ToolFault(
          `内容里的「${hole}」是用户从不发送的词，你看不到原文，写进去这个词就丢了。绕开这一处，或请用户自己写`,
          '内容里有你设为从不发送的词，助手看不到它，没有写入。',
        )
      }
      return tool.prepare?.(args, context) ?? { args }
    },
    preview: tool.preview ?? (async (args, context) => describeCall(deps, tool.name, args, context)),
  }
}

/** What a model may tell of a case in its own words: the same as with quick notes. */
function listNarrativeFields(): string[] {
  return [...new Set(Object.values(SHORTHAND_TEMPLATES).flatMap(({ fields }) => fields))]
}

function listBuiltinSkills() {
  return builtinSkillPackages().map((skill) => ({ skill, source: 'builtin' as const, enabled: true, installedAt: '' }))
}
