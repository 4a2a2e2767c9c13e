// A contract before its review: read on this machine, split into clauses, and shown to the lawyer. A file that can't be
// read is an answer, never an error.

import path from 'node:path'
import type { DocumentExtraction, OcrSummary } from '../../shared/documents/documents'
import type { ContractPreview, ContractPreviewResult } from '../../shared/review/contract'
import { chooseFile } from '../base/chooseFiles'
import type { Task } from '../base/serve'
import { toUserMessage } from '../base/userMessages'
import { ocrProgressReporter } from '../documents/documentTexts'
import { extractDocument } from '../documents/extractDocument'
import { parseContractParagraphs } from './parseContract'
import { SAMPLE_CONTRACT_NAME, SAMPLE_CONTRACT_PARAGRAPHS } from './sampleContract'

export async function pickContractFile(task: Task): Promise<ContractPreviewResult> {
  const filter = { name: '文档', extensions: ['docx', 'doc', 'pdf', 'pages', 'md', 'txt'] }
  const filePath = await chooseFile({ title: '选择合同文件', filter })
  return filePath ? parseContractFile(task, filePath) : { status: 'canceled' }
}

export async function parseContractFile(task: Task, filePath: string): Promise<ContractPreviewResult> {
  try {
    const extraction = await extractDocument(filePath, {
      allowOcr: true,
      keepBreaks: true,
      onOcrProgress: ocrProgressReporter(task),
      signal: task.signal,
    })
    return { status: 'ok', preview: makePreview(filePath, extraction) }
  } catch (error) {
    console.error('Contract parsing failed:', error)
    return { status: 'failed', message: toUserMessage(error, '没能读出这份文件的内容，可能是格式不支持或文件已损坏') }
  }
}

export function parseSampleContract(): ContractPreviewResult {
  const parsed = parseContractParagraphs(SAMPLE_CONTRACT_PARAGRAPHS, { hasParagraphs: true })
  return { status: 'ok', preview: { filePath: '', fileName: SAMPLE_CONTRACT_NAME, ...parsed } }
}

/** The marks of headings and bold words. A numbered item keeps its number. */
const MARKDOWN = /^\s*#{1,6}\s+|\*\*/g

function makePreview(filePath: string, { format, paragraphs, ocr }: DocumentExtraction): ContractPreview {
  const hasParagraphs = !ocr && format !== 'txt' && format !== 'markdown'
  const lines = format === 'markdown' ? paragraphs.map((line) => line.replace(MARKDOWN, '')) : paragraphs
  const { clauses, warnings, parties } = parseContractParagraphs(lines, { hasParagraphs })
  return {
    filePath,
    fileName: path.basename(filePath),
    clauses,
    warnings: ocr ? [...warnings, scanWarning(ocr)] : warnings,
    parties,
  }
}

function scanWarning({ pagesDone, pagesTotal }: OcrSummary): string {
  return `这是扫描件，文字由本机识别得来（已识 ${pagesDone}/${pagesTotal} 页），引用条款前请对照原件`
}
