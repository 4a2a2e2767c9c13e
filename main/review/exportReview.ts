// Saves a review for the user, in the form that the page asks for. The report comes as the page shows it; what is archived
// stays as it is.

import type { FileActionResult } from '../../shared/app/app'
import { sanitizeFileName } from '../../shared/documents/fileName'
import type { ReviewExportFormat, ReviewReport } from '../../shared/review/report'
import { getDatabase } from '../base/database'
import { runJob } from '../base/runJob'
import { saveFileForUser } from '../base/saveFile'
import { renderHtmlToPdf } from '../documents/printPdf'
import { buildMaskRules } from '../folders/maskRules'
import { anonymizeReviewReport, approveCopy, type Copy, REVIEW_NOTICE } from '../privacy/pseudonymisedCopies'
import { extractContractParties, splitPartyName } from './contractParties'
import { reviewReportToHtml } from './reportHtml'
import { contractName } from './reviewText'

type Export = {
  title: string
  /** Behind the contract's name. */
  suffix: string
  extension: 'docx' | 'pdf'
  make: (report: ReviewReport) => Promise<Uint8Array>
}

const toDocx = (report: ReviewReport) => runJob('reviewToDocx', report)
const EXPORTS: Record<ReviewExportFormat, Export> = {
  annotated: {
    title: '导出批注版合同',
    suffix: '批注版',
    extension: 'docx',
    make: (report) => runJob('reviewToAnnotatedDocx', report),
  },
  revised: {
    title: '导出修改稿全文',
    suffix: '修改稿',
    extension: 'docx',
    make: (report) => runJob('reviewToRevisedDocx', report),
  },
  docx: { title: '导出审查报告', suffix: '审查报告', extension: 'docx', make: toDocx },
  pdf: {
    title: '导出审查报告',
    suffix: '审查报告',
    extension: 'pdf',
    make: (report) => renderHtmlToPdf(reviewReportToHtml(report)),
  },
  anonymized: { title: '导出匿名版报告', suffix: '匿名版', extension: 'docx', make: toDocx },
}

export async function exportReviewReport(report: ReviewReport, format: ReviewExportFormat): Promise<FileActionResult> {
  if (!Object.hasOwn(EXPORTS, format)) throw new Error(`Unknown form of a review: ${format}`)
  const { title, suffix, extension, make } = EXPORTS[format]
  // Its name would tell a party too.
  const exported = format === 'anonymized' ? await approveCopy(() => anonymize(report)) : report
  if (!exported) return { status: 'canceled' }
  const request = {
    title,
    fileName: `${sanitizeFileName(contractName(exported))}-${suffix}.${extension}`,
    filter: { name: extension.toUpperCase(), extensions: [extension] },
    failure: '没能导出审查报告，存档里的报告没有变化。换一个保存位置再试一次。',
  }
  let message: string | undefined
  const result = await saveFileForUser(request, async () => {
    if (format !== 'annotated' && format !== 'revised') return make(exported)
    const original = await runJob('reviewInOriginal', { report, format })
    if (!original) message = TEXT_ONLY
    return original ?? make(report)
  })
  return result.status === 'success' && message ? { ...result, message } : result
}

/** Of a contract that was made anew from the report. */
const TEXT_ONLY = '没有找到与审查时一致的 docx 原件，这份只有文字，没有表格和版式'

/** A party whose name nobody has found may still stand in the copy: then the copy says so, not that all is done. */
function anonymize(report: ReviewReport): Copy<ReviewReport> {
  const clauses = report.clauses ?? []
  const parties = report.parties ?? extractContractParties(clauses.flatMap(({ heading, text }) => [heading, text]))
  const names = parties.flatMap(({ name }) => splitPartyName(name))
  const copy = anonymizeReviewReport(report, names, buildMaskRules(getDatabase()))
  const nameless = parties.filter(({ name }) => !name).map(({ role }) => role)
  if (!copy.preview.counters.当事人 && !nameless.length) nameless.push('当事人')
  if (!nameless.length) return copy
  const warning = `（本件的证件号等标识符已替换，但没有认出${nameless.join('、')}的名称：对外提供前请通读，确认没有留下真名）`
  return { ...copy, data: { ...copy.data, summary: copy.data.summary.replace(REVIEW_NOTICE, warning) } }
}
