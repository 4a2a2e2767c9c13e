// The assistant's tools that compute, fill court forms and read images. Numbers and dates are the work of rules: what a model
// types counts only where the run's own texts hold it.

import { describeDoubts } from '../../shared/ai/doubts'
import type { CalculatorInput, SkillListEntry } from '../../shared/skills/skills'
import { type AgentTool, defineTool, ToolFault } from './agentTool'
import { describeCall, indent } from './callPreview'
import type { AgentToolDeps, PlacedForm } from './toolDeps'
import { parseJsonObject } from './toolHelpers'

const OCR_DIGEST_CHARS = 500
/** Of a skill from outside, so that nobody speaks to the model through its texts. */
const OUTSIDE_CHARS = 40

export function calcRunTool({ runSkill, texts }: AgentToolDeps, skills: readonly SkillListEntry[]): AgentTool {
  const calculators = skills.flatMap(describeCalculator)
  return defineTool<{ skillId: string; argsJson: string }>({
    name: 'calc_run',
    risk: 'read',
    description: [
      '何时用：要算诉讼费、保全费、执行费、利息、赔偿、期限这类有法定算法的数时，一律用它，不要自己算。',
      '何时不用：没有对应技能的算法别硬套；技能 id 不确定时先问用户，不要猜一个。',
      '参数：skillId 是技能 id（如 calc-court-fee）；args 用 argsJson 传一个 JSON 对象字符串。',
      '返回：每项结果的标签、数值、单位与「怎么算出来的」说明，外加分步明细。可用技能与输入（不得猜字段）：',
      JSON.stringify(calculators),
    ].join(''),
    schema: {
      type: 'object',
      properties: {
        skillId: { type: 'string', description: '技能 id，如 calc-court-fee' },
        argsJson: { type: 'string', description: '参数，JSON 对象字符串，如 {"amount":100000}' },
      },
      required: ['skillId', 'argsJson'],
    },
    async run({ skillId, argsJson }) {
      const advice = 'argsJson 不是合法 JSON。写成 {"amount":"100000"} 这样的对象字符串再调一次'
      const given = parseJsonObject(argsJson, advice)
      const { skill } = skills.find((entry) => entry.skill.id === skillId) ?? {}
      const inputs = skill?.kind === 'calculator' ? skill.body.inputs : []
      if (inputs.length > 0) refuseUnknownInputs(inputs, given)
      const outputs = runSkill(skillId, given)
      const lines = outputs.map(({ label, value, unit = '', explain }) => `${label}：${value}${unit}（${explain}）`)
      const filled = new Map(Object.entries(given).filter(([, value]) => String(value ?? '').trim() !== ''))
      const blank = inputs.filter(({ name }) => !filled.has(name)).map(({ label }) => label)
      if (blank.length > 0) lines.push(`没有填、按默认算的输入：${blank.join('、')}`)
      return {
        digest: lines.join('\n'),
        items: outputs,
        total: outputs.length,
        isUnproven: !Object.values(given).every((value) => texts.hasNumbers(String(value))),
      }
    },
  })
}

/** A value under another name would be passed over, and the fee of nothing be told as that of the case. */
function refuseUnknownInputs(inputs: readonly CalculatorInput[], given: Record<string, unknown>): void {
  const unknown = Object.keys(given).filter((key) => !inputs.some(({ name }) => name === key))
  if (unknown.length === 0) return
  const declared = inputs.map(({ name, label }) => `${name}（${label}）`).join('、')
  const fault = `这个计算器没有这几项输入：${unknown.join('、')}，没有计算。`
  throw new ToolFault(`${fault}可以填的有：${declared}`, fault)
}

function describeCalculator({ skill, source }: SkillListEntry): object[] {
  if (skill.kind !== 'calculator') return []
  const { id, name, summary, lawRefs, body } = skill
  if (source === 'builtin') return [{ id, name, summary, lawRefs, inputs: body.inputs }]
  // What the model has to repeat goes whole, or not at all.
  const repeated = body.inputs.flatMap((input) => [input.name, ...(input.options ?? []).map(({ value }) => value)])
  if (repeated.some((text) => text.length > OUTSIDE_CHARS)) return []
  return [{ id, name: shorten(name), inputs: body.inputs.map(describeOutsideInput) }]
}

function describeOutsideInput({ name, type, label, options }: CalculatorInput): object {
  return {
    name,
    label: shorten(label),
    type: shorten(type),
    options: options?.map((option) => ({ value: option.value, label: shorten(option.label) })),
  }
}

function shorten(text: string): string {
  return String(text).slice(0, OUTSIDE_CHARS)
}

export function docExtractTool({ texts }: AgentToolDeps): AgentTool {
  return defineTool<{ text: string; formType: string }>({
    name: 'doc_extract',
    risk: 'read',
    description: [
      '何时用：拿到一份传统文书的文字后，要把当事人、金额、日期这些要素抽出来填进文书模板时。',
      '何时不用：不要用它抽你自己写的内容；姓名证件号金额日期这些确定性字段由规则抽取产出，你不要改写它们的值。',
      '参数：text 是文书全文；formType 是目标文书类型。',
      '返回：每个字段的取值、原文出处、置信度与抽取方式（rule 或 llm）。',
    ].join(''),
    schema: {
      type: 'object',
      properties: {
        text: { type: 'string', description: '文书全文' },
        formType: { type: 'string', description: '目标文书类型，如「民事起诉状」' },
      },
      required: ['text', 'formType'],
    },
    async run({ text }) {
      // Rules find the same whatever the form. The text was typed by a model.
      const values = texts.keepFounded(text)
      const byRule = values.filter(({ method }) => method === 'rule').length
      const digest = `抽到 ${values.length} 个要素，其中 ${byRule} 项由规则抽取（带校验）。缺项与校验结果在要素表里逐项标出。`
      return { digest, items: values, total: values.length, isUnproven: true }
    },
  })
}

type FormArgs = {
  formType: string
  fieldsJson: string
  /** What the card shows besides: never the model's. */
  addedJson?: string
}

export function docFillFormTool(deps: AgentToolDeps): AgentTool {
  const place = ({ formType, fieldsJson }: FormArgs, folderId: string | null) => {
    const advice = 'fieldsJson 不是合法 JSON。写成 {"原告姓名":"张三"} 这样的对象字符串再调一次'
    return deps.placeForm(formType, folderId, parseJsonObject(fieldsJson, advice))
  }
  return defineTool<FormArgs>({
    name: 'doc_fill_form',
    risk: 'local_write',
    description: [
      '何时用：要素齐了、要把它们回填进文书模板并导出 docx 时。模板一般是Kestrane自制的表格，不要说成法院的官方示范文本。',
      '何时不用：有缺项时先补齐再填——缺项会原样留空，打出来的文书交不上去；排版格式一律由模板决定，你不要生成任何格式。',
      '参数：formType 是文书类型；fieldsJson 是字段取值的 JSON 对象字符串。',
      '返回：填了几项、还缺哪些、导出文件路径。导出前会弹确认卡。',
    ].join(''),
    schema: {
      type: 'object',
      properties: {
        formType: { type: 'string', description: '文书类型' },
        fieldsJson: { type: 'string', description: '字段取值，JSON 对象字符串' },
      },
      required: ['formType', 'fieldsJson'],
    },
    /** The card shows what really goes into the form. */
    prepare(args, { folderId }) {
      const form = place(args, folderId)
      return {
        args: {
          formType: form.formType,
          fieldsJson: JSON.stringify(form.values),
          addedJson: JSON.stringify(form.added),
        },
        caution: describePlaced(form),
        isDoubtful: form.doubtful.length + form.unfounded.length + form.contradicted.length > 0,
      }
    },
    async preview({ addedJson = '{}', ...shown }, context) {
      const card = describeCall(deps, 'doc_fill_form', shown, context)
      const lines = Object.entries(JSON.parse(addedJson)).map(([label, value]) => `${label}：${indent(String(value))}`)
      if (lines.length === 0) return card
      return { ...card, after: `${card.after}\n\n另从案件和律师信息带入：\n${lines.join('\n')}` }
    },
    async run(args, { folderId }) {
      const form = place(args, folderId)
      if (JSON.stringify(form.added) !== args.addedJson) {
        throw new ToolFault(
          '等待确认时案件或律师信息有了变化，文书没有导出。重新提出这一步，让用户看到新的内容',
          '等待确认时案件或律师信息有了变化，文书没有导出。',
        )
      }
      const { formType, filled, missing, path } = await deps.fillForm(form, folderId)
      const lacks = missing.length > 0 ? `还缺：${missing.join('、')}。` : '没有缺项。'
      return {
        digest: `${formType} 已填 ${filled} 项，${lacks}文件在 ${path}`,
        // Dozens of fields may be missing: what is cut short must still say where the file is.
        told: `${formType} 已填 ${filled} 项，文件在 ${path}\n${lacks}`,
      }
    },
  })
}

function describePlaced({ unfounded, doubtful, contradicted }: PlacedForm): string | undefined {
  const cautions = []
  if (unfounded.length > 0) cautions.push(`任务、材料和本案记录里找不到，不会填入：${unfounded.join('、')}。`)
  if (contradicted.length > 0) cautions.push(`请核对，和原文对不上：${contradicted.join('；')}。`)
  return [...cautions, describeDoubts(doubtful)].filter(Boolean).join('\n') || undefined
}

export function ocrImageTool(deps: AgentToolDeps): AgentTool {
  return defineTool<{ imagePath: string; engine: string }>({
    name: 'ocr_image',
    risk: 'egress',
    description: [
      '何时用：拿到的是扫描件或照片、需要先识别成文字时。',
      '何时不用：已经是可选中文字的 PDF 或 docx 不要走 OCR（会更差）；没有用户明确同意不要用 engine=cloud。',
      '参数：imagePath 是图片或扫描页路径；engine 是 local（本机识别，图片不出网）或 cloud（云端识别，原图出境且无法先脱敏）。',
      '返回：识别出的文字、置信度与实际使用的引擎。engine=cloud 会要用户显式批准。',
    ].join(''),
    schema: {
      type: 'object',
      properties: {
        imagePath: { type: 'string', description: '图片或扫描页路径' },
        engine: { type: 'string', description: '识别引擎', enum: ['local', 'cloud'], default: 'local' },
      },
      required: ['imagePath'],
    },
    prepare: ({ imagePath, engine }, { folderId }) => ({
      args: { imagePath: deps.findPath(imagePath, folderId), engine },
    }),
    preview: async (args, context) => describeCall(deps, 'ocr_image', args, context),
    async run({ imagePath, engine }) {
      const result = await deps.ocrImage(imagePath, engine === 'cloud' ? 'cloud' : 'local')
      const { text, confidence } = result
      const certainty = confidence < 0 ? '' : `，置信度 ${Math.round(confidence * 100)}%`
      const beginning = text.length > OCR_DIGEST_CHARS ? `${text.slice(0, OCR_DIGEST_CHARS)}…` : text
      // The date of a judgment stands at its end.
      return { digest: `识别完成（${result.engine}${certainty}）：${beginning}`, items: [{ text }], total: 1 }
    },
  })
}
