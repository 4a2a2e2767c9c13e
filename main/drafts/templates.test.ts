import { expect, test } from 'vitest'
import { openTestDatabase } from '../database/testDatabase'
import { listDraftTemplates, saveDraftTemplate } from './templates'

test('a template that cannot be read drops out of the list', () => {
  const db = openTestDatabase()
  const broken = saveDraftTemplate(db, { name: '起诉状', baseType: 'complaint', template: {} })
  const saved = saveDraftTemplate(db, { name: ' ', baseType: 'complaint', template: { sections: ['事实'] } })
  db.prepare("UPDATE draft_templates SET template_json = '{' WHERE id = ?").run(broken.id)

  expect(listDraftTemplates(db)).toEqual([{ ...saved, name: '未命名模板' }])
})
