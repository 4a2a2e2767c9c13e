import { expect, test } from 'vitest'
import { openTestDatabase } from '../database/testDatabase'
import { createChecklistItem, listCustomChecklistItems } from './checklistItems'

test('checklist items of a contract type come back in the order in which they were added', () => {
  const db = openTestDatabase()
  const deposit = createChecklistItem(db, 'lease', ' 押金 ', ' 退还期限 ')
  const repairs = createChecklistItem(db, 'lease', '维修', '')
  createChecklistItem(db, 'sale', '交付', '')

  expect(deposit).toMatchObject({ id: expect.stringMatching(/^custom-/), title: '押金', description: '退还期限' })
  expect(listCustomChecklistItems(db, 'lease')).toEqual([deposit, repairs])
})
