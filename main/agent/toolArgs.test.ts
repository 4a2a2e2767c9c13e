// What a model may send for an argument, and what it is told when that won't do.

import { expect, test } from 'vitest'
import type { ToolSchema } from './agentTool'
import { validateToolArgs } from './toolArgs'

const schema: ToolSchema = {
  type: 'object',
  properties: {
    query: { type: 'string', description: '关键词，如「押金」' },
    limit: { type: 'number', description: '返回条数', default: 10 },
    engine: { type: 'string', description: '', enum: ['local', '5'] },
    isNew: { type: 'boolean', description: '' },
    places: { type: 'string[]', description: '' },
  },
  required: ['query'],
}

const cases: { why: string; raw: unknown; args?: object; error?: string; told?: string }[] = [
  { why: 'what is missing takes its default', raw: { query: 'a', limit: '' }, args: { query: 'a', limit: 10 } },
  { why: 'a number as text', raw: { query: 'a', limit: '12' }, args: { query: 'a', limit: 12 } },
  { why: 'a blank is no 0', raw: { query: 'a', limit: ' ' }, args: { query: 'a', limit: 10 } },
  {
    why: 'true is no 1',
    raw: { query: 'a', limit: true },
    error: '参数 limit 要是数字，收到的是「true」。',
    told: '「返回条数」写成了「true」',
  },
  {
    why: 'a number with its unit',
    raw: { query: 'a', limit: '12条' },
    error: '参数 limit 要是数字，收到的是「12条」。',
  },
  { why: 'a choice as a number', raw: { query: 'a', engine: 5 }, args: { query: 'a', limit: 10, engine: '5' } },
  {
    why: 'another choice',
    raw: { query: 'a', engine: 'x' },
    error: '参数 engine 的值「x」不在可选范围内，可选值：local、5。',
  },
  { why: 'false as text', raw: { query: 'a', isNew: 'false' }, args: { query: 'a', limit: 10, isNew: false } },
  { why: 'an empty list', raw: { query: 'a', places: [] }, args: { query: 'a', limit: 10, places: [] } },
  {
    why: 'a list of other things',
    raw: { query: 'a', places: ['北京', 3] },
    error: '参数 places 要是字符串数组，如 ["北京","上海"]。',
  },
  { why: 'an object for its JSON text', raw: { query: { a: [1] } }, args: { query: '{"a":[1]}', limit: 10 } },
  { why: 'names that nobody declared', raw: { query: 'a', constructor: 1 }, args: { query: 'a', limit: 10 } },
  { why: 'nothing', raw: {}, error: '缺少必填参数 query（字符串）。补上它再调一次。', told: '没有写明「关键词」' },
  {
    why: 'a list for an object',
    raw: [],
    error: '参数要是一个对象，字段有：query、limit、engine、isNew、places。请按这个形状重发。',
  },
]
for (const { why, raw, ...checked } of cases) {
  test(`${why}`, () => expect(validateToolArgs(schema, raw)).toMatchObject(checked))
}
