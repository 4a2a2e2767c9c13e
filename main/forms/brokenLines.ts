// A scan only knows where its lines end, and so may a text file. There an address, a number or a sum goes on in the next line,
// and its first half alone would be filed.

import { COLUMNS, makeFullLineCheck } from '../documents/pdfWords'
import { BEGINS_LABEL } from './paperValues'

/** Behind such a sign a paragraph may end where the page does. */
const IS_WHOLE = /[。！？；：:]\s*$/
/** 被告：, 身份证号码… and 2. begin something of their own. */
const BEGINS_ENTRY =
  /^(?:[^，。；、：:\d]{2,16}[：:]|(?:\d{1,2}|[一二三四五六七八九十]{1,3})[、.．](?!\d)|[（(][一二三四五六七八九十\d]{1,2}[）)])/

/** The lines of a paragraph as one. */
export function joinBrokenLines(text: string): string {
  const lines = text.split('\n')
  const isFullBefore = makeFullLineCheck(lines)
  const joined: string[] = []
  for (const [index, line] of lines.entries()) {
    const above = lines[index - 1] ?? ''
    const isColumns = COLUMNS.test(above) || COLUMNS.test(line)
    const goesOn = line.trim() !== '' && isFullBefore(above, line) && !IS_WHOLE.test(above) && !beginsEntry(above, line)
    if (index > 0 && goesOn && !isColumns) joined.push(`${(joined.pop() ?? '').trimEnd()}${line.trimStart()}`)
    else joined.push(line)
  }
  return joined.join('\n')
}

function beginsEntry(above: string, line: string): boolean {
  const rest = line.trimStart()
  // 电话：138… below 联系 begins nothing, and nor does 住院治疗.
  const isSplitLabel = [1, 2, 3, 4].some((length) => {
    const [label = ''] = BEGINS_LABEL.exec(above.trimEnd().slice(-length) + rest) ?? []
    return label.length > length
  })
  const isLabel = BEGINS_LABEL.test(rest) && !rest.startsWith('住') && !/[，、]\s*$/.test(above)
  return !isSplitLabel && (isLabel || BEGINS_ENTRY.test(rest))
}
