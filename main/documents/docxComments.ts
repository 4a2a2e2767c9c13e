// Comments lie in a part of their own. A Word file that has none yet lacks it, and all that points to it.

import path from 'node:path'
import type { Archive } from './archive'
import { findDocumentPart, findPart, readPart, relationsOf } from './docxParts'

const WORD = 'http://schemas.openxmlformats.org/wordprocessingml/2006/main'
const RELATIONS = 'http://schemas.openxmlformats.org/package/2006/relationships'
const RELATION_TYPES = 'http://schemas.openxmlformats.org/officeDocument/2006/relationships'
const CONTENT_TYPES = '[Content_Types].xml'
const COMMENTS = 'application/vnd.openxmlformats-officedocument.wordprocessingml.comments+xml'

export function hasComments(archive: Archive): boolean {
  return /<w:comment\s/.test(readPart(archive, findPart(archive, findDocumentPart(archive), 'comments')))
}

/** The parts that differ once the document has these comments, with what they then hold. */
export function addComments(archive: Archive, documentPart: string, comments: string): Record<string, string> {
  const known = findPart(archive, documentPart, 'comments')
  if (known !== null) return { [known]: appendToRoot(readPart(archive, known), comments) }
  const part = path.posix.join(path.posix.dirname(documentPart), 'comments.xml')
  const relations = relationsOf(documentPart)
  // Files of the strict kind have other names for both.
  const [, word = WORD] = /\sxmlns:w="([^"]+)"/.exec(readPart(archive, documentPart)) ?? []
  const [, types = RELATION_TYPES] = /Type="([^"]+)\/officeDocument"/.exec(readPart(archive, relationsOf(''))) ?? []
  return {
    [part]: `<?xml version="1.0" encoding="UTF-8" standalone="yes"?>\n<w:comments xmlns:w="${word}">${comments}</w:comments>`,
    [relations]: appendToRoot(
      readPart(archive, relations) || `<Relationships xmlns="${RELATIONS}"/>`,
      `<Relationship Id="kestraneComments" Type="${types}/comments" Target="comments.xml"/>`,
    ),
    [CONTENT_TYPES]: appendToRoot(
      readPart(archive, CONTENT_TYPES),
      `<Override PartName="/${part}" ContentType="${COMMENTS}"/>`,
    ),
  }
}

function appendToRoot(xml: string, added: string): string {
  const open = xml.replace(/<([\w:.-]+)([^<>]*)\/>\s*$/, '<$1$2></$1>')
  const end = open.lastIndexOf('</')
  return open.slice(0, end) + added + open.slice(end)
}
