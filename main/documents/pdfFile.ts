// PDF files, read and drawn in the calling thread: for worker threads.

import { createRequire } from 'node:module'
import path from 'node:path'
import type { DocumentInitParameters, PDFDocumentProxy } from 'pdfjs-dist/types/src/display/api'

const LOCKED = '这份 PDF 要输密码才能打开，没有读入。请先用密码打开，另存或打印成一份不带密码的 PDF 再试。'

/** Throws the library's own error for a damaged file, and `missing` when the library itself can't be loaded. */
export async function openPdf(
  bytes: Uint8Array,
  missing: string,
  limits: Pick<DocumentInitParameters, 'maxImageSize' | 'stopAtErrors'> = {},
): Promise<PDFDocumentProxy> {
  const pdfjs = await import('pdfjs-dist/legacy/build/pdf.mjs').catch((error: unknown) => {
    console.error('PDF component failed to load:', error)
    throw new Error(missing)
  })
  const resources = path.dirname(createRequire(__filename).resolve('pdfjs-dist/package.json'))
  const document = pdfjs.getDocument({
    // A copy: the library takes no Buffer, and keeps what it gets.
    data: new Uint8Array(bytes),
    // Without these, Chinese text is missing and some scans are white.
    cMapUrl: `${resources}/cmaps/`,
    standardFontDataUrl: `${resources}/standard_fonts/`,
    wasmUrl: `${resources}/wasm/`,
    useSystemFonts: false,
    verbosity: pdfjs.VerbosityLevel.ERRORS,
    ...limits,
  }).promise
  return document.catch((error: Error) => {
    throw error.name === 'PasswordException' ? new Error(LOCKED, { cause: error }) : error
  })
}
