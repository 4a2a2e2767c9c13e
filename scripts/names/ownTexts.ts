// What the program itself writes to a model. None of it names anybody, so the reader of names learns from it too.

import { execFileSync } from 'node:child_process'
import fs from 'node:fs'

/** The prompts, the descriptions of the assistant's tools and what explains deadlines, a text for each source file. */
export function readOwnTexts(): { file: string; text: string }[] {
  const files = execFileSync('git', ['ls-files', 'main', 'shared']).toString().split('\n')
  return files
    .filter((file) => SOURCES.test(file))
    .map((file) => ({ file, text: readStrings(fs.readFileSync(file, 'utf8')).join('\n') }))
}

const SOURCES = /Prompts?\.ts$|^(?:main\/agent\/|shared\/folders\/deadline)(?!.*\.test).*\.ts$/

/** Labels too: a model's plan goes back to it behind 计划：. */
function readStrings(source: string): string[] {
  return [...source.matchAll(/`([^`]*)`|'((?:[^'\\\n]|\\.)*)'/g)]
    .map(([, template, plain]) => (template ?? plain ?? '').replace(/\$\{[^{}]*\}/g, '').replaceAll('\\n', '\n'))
    .filter((text) => /[\u4e00-\u9fa5]{2}/.test(text))
}
