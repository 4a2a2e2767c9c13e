import { expect, test } from 'vitest'
import { TELEMETRY_EVENTS, taskFromFeature, validateEvent } from './metrics'

const cases: { why: string; name: string; props?: Record<string, unknown>; fault: string | null }[] = [
  {
    why: 'an unknown event',
    name: 'constructor',
    fault: '没有这个事件：constructor（新事件要先进 src/shared/metrics 的字典）',
  },
  { why: 'an optional field may lack', name: 'law_read', fault: null },
  { why: 'or be there without a value', name: 'law_read', props: { law_id: undefined }, fault: null },
  { why: 'a missing field', name: 'search', props: { scope: 'palette' }, fault: 'search 缺字段 hit_count' },
  {
    why: 'null is a value',
    name: 'search',
    props: { scope: 'palette', hit_count: null },
    fault: 'search.hit_count 应是数字',
  },
  {
    why: 'what nobody declared comes before what is missing',
    name: 'search',
    props: { title: '张三诉李四' },
    fault: 'search 不该带字段 title',
  },
  {
    why: 'a word outside the list',
    name: 'search',
    props: { scope: 'notes', hit_count: 1 },
    fault: 'search.scope 取值 notes 不在枚举里（可选值：palette、advanced、facts）',
  },
  {
    why: 'a number in place of a word',
    name: 'ai_task_fail',
    props: { task: 'qa', duration_ms: 1, reason: 5 },
    fault: 'ai_task_fail.reason 应是字符串',
  },
]
for (const { why, name, props, fault } of cases) {
  test(`the dictionary judges ${name}: ${why}`, () => {
    expect(validateEvent(name, props)).toBe(fault)
  })
}

test('each event has one entry', () => {
  expect(new Set(TELEMETRY_EVENTS.map(({ name }) => name)).size).toBe(TELEMETRY_EVENTS.length)
})

test('a request is counted under the task that its label names', () => {
  const labels = [' 法库问答·作答', '连接测试', '卷宗归纳', '草稿对话', '速记整理', 'AI 请求', '案例检索']
  expect(labels.map(taskFromFeature)).toEqual(['qa', 'probe', 'bundle', 'rewrite', 'review', 'review', 'search'])
})
