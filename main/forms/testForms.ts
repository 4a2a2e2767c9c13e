// Court forms for tests: a Word table from its rows, each a list of cells.

import fs from 'node:fs'
import path from 'node:path'
import { compileFormTemplate } from '../../scripts/forms/formCompiler'
import { makeTestFolder } from '../base/testFolder'
import { makeDocx, makeParagraph } from '../documents/testDocuments'

/** A cell is a text, or the XML of its paragraphs. */
export function makeTable(rows: string[][]): string {
  const makeCell = (cell: string) => `<w:tc><w:tcPr/>${cell.startsWith('<') ? cell : makeParagraph(cell)}</w:tc>`
  return `<w:tbl>${rows.map((cells) => `<w:tr><w:trPr/>${cells.map(makeCell).join('')}</w:tr>`).join('')}</w:tbl>`
}

/** Writes the form into a folder and compiles it. */
export function compileTestForm(body: string) {
  const folder = makeTestFolder()
  fs.writeFileSync(path.join(folder, '起诉状.DOCX'), makeDocx(body))
  const source = { file: '起诉状.DOCX', name: '起诉状', category: '', url: '' }
  const { schema, templateBytes } = compileFormTemplate(folder, source)
  const templatePath = path.join(folder, 'template.docx')
  fs.writeFileSync(templatePath, templateBytes)
  return { schema, templatePath }
}
