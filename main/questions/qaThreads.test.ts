import { expect, test } from 'vitest'
import { saveAiRecord } from '../ai/records'
import { useTestDatabase } from '../database/testDatabase'
import { listRestOfQaThreads } from './qaThreads'

test('talks that a list of the newest answers has cut are made whole, and no others are brought in', () => {
  const db = useTestDatabase()
  for (const [title, threadId] of [['旧1', '旧'], ['长1', '长'], ['长2', '长'], ['单'], ['长3', '长'], ['新1', '新']]) {
    saveAiRecord(db, 'qa', title ?? '', { threadId })
  }
  // In no order: the page sorts each talk.
  const rest = (count: number) =>
    listRestOfQaThreads(db, count)
      .map(({ title }) => title)
      .sort()
  expect([rest(1), rest(2), rest(5), rest(6)]).toEqual([[], ['长1', '长2'], [], []])
})
