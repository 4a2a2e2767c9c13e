// A contract before its review: read on this machine, split into clauses, and shown to the lawyer. A file that can't be
// read is an answer, never an error.

import path from 'node:path'
import type { DocumentExtraction, OcrSummary } from '../../shared/documents/documents'
import type { ContractPreview, ContractPreviewResult } from '../../shared/review/contract'
import { chooseFile } from '../base/chooseFiles'
import type { Task } from '../base/serve'
import { describeFailure, ocrProgressReporter } from '../documents/documentTexts'
import { extractDocument } from '../documents/extractDocument'
import type { OcrEngine } from '../documents/localRecognition'
import { parseContractParagraphs } from './parseContract'
import { SAMPLE_CONTRACT_NAME, SAMPLE_CONTRACT_PARAGRAPHS } from './sampleContract'

export async function pickContractFile(task: Task): Promise<ContractPreviewResult> {
  const filter = { name: '文档', extensions: ['docx', 'doc', 'pdf', 'pages', 'md', 'txt'] }
  const filePath = await chooseFile({ title: '选择合同文件', filter })
  return filePath ? parseContractFile(task, filePath) : { status: 'canceled' }
}

/** By the engine "cloud", which the user must have asked for, a scan's pages go to the model service. */
export async function parseContractFile(
  task: Task,
  filePath: string,
  engine: OcrEngine = 'local',
): Promise<ContractPreviewResult> {
  try {
    const extraction = await extractDocument(filePath, {
      allowOcr: true,
      engine,
      keepBreaks: true,
      onOcrProgress: ocrProgressReporter(task),
      signal: task.signal,
    })
    return { status: 'ok', preview: makePreview(filePath, extraction) }
  } catch (error) {
    return describeFailure(error, filePath, engine)
  }
}

export function parseSampleContract(): ContractPreviewResult {
  const parsed = parseContractParagraphs(SAMPLE_CONTRACT_PARAGRAPHS, { hasParagraphs: true })
  return { status: 'ok', preview: { filePath: '', fileName: SAMPLE_CONTRACT_NAME, ...parsed } }
}

function makePreview(filePath: string, { format, paragraphs, ocr }: DocumentExtraction): ContractPreview {
  const hasParagraphs = !ocr && format !== 'txt' && format !== 'markdown'
  const { clauses, warnings, parties } = parseContractParagraphs(paragraphs, { hasParagraphs })
  return {
    filePath,
    fileName: path.basename(filePath),
    clauses,
    warnings: ocr ? [...warnings, scanWarning(ocr)] : warnings,
    parties,
  }
}

function scanWarning({ engine, pagesDone, pagesTotal }: OcrSummary): string {
  return `这是扫描件，文字由${engine === 'cloud-vlm' ? '云端' : '本机'}识别得来（已识 ${pagesDone}/${pagesTotal} 页），引用条款前请对照原件`
}
