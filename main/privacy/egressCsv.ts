// The ledger as a table that the user can keep outside the program.

import type { EgressEntry, MaskCounters } from '../../shared/privacy/egress'

/** Without the mark at its beginning, Excel reads the file in the code page of the machine. */
const BYTE_ORDER_MARK = '\uFEFF'
const LINE_END = '\r\n'
const HEADER = ['时间', '功能', '服务地址', '模型', '发出字节', '本机脱敏', '含图片', '是否出网']

/** In the order given. */
export function buildEgressCsv(entries: EgressEntry[]): string {
  const rows = [HEADER, ...entries.map(toFields)]
  return BYTE_ORDER_MARK + rows.map((fields) => fields.map(quote).join(',') + LINE_END).join('')
}

function toFields({ at, feature, host, model, bytes, masked, isPlain, hasImage, isLocal }: EgressEntry): string[] {
  return [
    new Date(at).toLocaleString('zh-CN', { hourCycle: 'h23' }),
    feature,
    host,
    model,
    String(bytes),
    [isPlain && '未脱敏', countsText(masked)].filter(Boolean).join(' ') || '无',
    hasImage ? '是' : '否',
    isLocal ? '否（本机服务地址）' : '是',
  ]
}

function countsText(masked: MaskCounters): string {
  const counts = Object.entries(masked).filter(([, count]) => count > 0)
  return counts.map(([tag, count]) => `${tag} ${count}`).join(' ')
}

/** A field that begins so would be computed as a formula; behind an apostrophe it is a text. */
const FORMULA_START = /^[=+\-@\t\r]/

function quote(field: string): string {
  const text = FORMULA_START.test(field) ? `'${field}` : field
  return `"${text.replaceAll('"', '""')}"`
}
