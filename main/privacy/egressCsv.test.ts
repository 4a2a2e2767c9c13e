import { expect, test } from 'vitest'
import type { EgressEntry } from '../../shared/privacy/egress'
import { buildEgressCsv } from './egressCsv'

test('a spreadsheet reads the ledger as it is meant', () => {
  const entries: EgressEntry[] = [
    {
      at: new Date(2025, 2, 7, 0, 5, 0).toISOString(), // Just after midnight, which some clocks call 24:05.
      feature: '法库问答·"作答"',
      host: '127.0.0.2:8080',
      model: '=1+1',
      bytes: 20480,
      masked: { 当事人: 2, 身份证: 0, 手机: 1 },
      hasImage: true,
      isLocal: false,
    },
    {
      at: new Date(2025, 10, 17, 19, 5, 9).toISOString(),
      feature: '使用统计',
      host: 'localhost',
      model: '',
      bytes: 0,
      masked: { 身份证: 0 },
      hasImage: false,
      isLocal: true,
    },
  ]
  expect(buildEgressCsv(entries)).toBe(
    [
      '\uFEFF"时间","功能","服务地址","模型","发出字节","本机脱敏","含图片","是否出网"',
      '"2025/3/7 00:05:00","法库问答·""作答""","127.0.0.2:8080","\'=1+1","20480","当事人 2 手机 1","是","是"',
      '"2025/11/17 19:05:09","使用统计","localhost","","0","无","否","否（本机服务地址）"',
      '',
    ].join('\r\n'),
  )
})
