// How skills come in, are switched, and leave: nothing from outside takes the place of anything without a word.

import fs from 'node:fs'
import path from 'node:path'
import { app, dialog } from 'electron'
import { beforeEach, expect, test, vi } from 'vitest'
import type { SkillPackage } from '../../shared/skills/skills'
import { makeTestFolder } from '../base/testFolder'
import { confirmSkillInstall, previewSkillFromFile, stageSkillInstall } from './skillInstall'
import { getSkillRegistry } from './skillRegistry'

let file: string
beforeEach(() => {
  file = path.join(makeTestFolder(), 'skills.json')
  app.setPath('userData', path.dirname(file))
})

const registry = getSkillRegistry()

const pack = (version: string, id = 'late-fee'): SkillPackage => ({
  schemaVersion: 1,
  id,
  name: '滞纳金',
  kind: 'calculator',
  summary: '按日计算',
  scene: ['民商事'],
  lawRefs: ['中华人民共和国民法典-0585'],
  version,
  author: '周律师',
  license: 'CC-BY-4.0',
  body: {
    inputs: [{ name: 'days', label: '天数', type: 'integer', required: true }],
    outputs: [
      {
        name: 'fee',
        label: '滞纳金',
        unit: '元',
        explain: '每日 3 元。',
        formula: {
          kind: 'expr',
          ast: { op: 'mul', left: { op: 'var', name: 'days' }, right: { op: 'num', value: 3 } },
        },
      },
    ],
  },
})

test('a token installs exactly the package that was shown, and once', () => {
  const first = stageSkillInstall(pack('1.0.0'), 'import')
  const second = stageSkillInstall(pack('1.0.0', 'other-fee'), 'import')
  const tokens = [first, second].map((preview) => (preview.status === 'ok' ? preview.token : ''))
  // The first is void since another was shown, and a wrong token voids the second too.
  expect(tokens.map(confirmSkillInstall)).toMatchObject([{ status: 'failed' }, { status: 'failed' }])
  const preview = stageSkillInstall(pack('1.0.0'), 'import')
  if (preview.status !== 'ok') throw new Error(preview.message)
  expect(preview.disclosure.sections[1]?.lines).toEqual(['滞纳金 = (days × 3)', '\u3000每日 3 元。'])
  expect(confirmSkillInstall(preview.token)).toEqual({ status: 'ok', name: '滞纳金' })
  expect(confirmSkillInstall(preview.token).status).toBe('failed')
  expect(registry.run('late-fee', { days: '4' })).toMatchObject({ ok: true, outputs: [{ value: '12' }] })
})

test('a package that Notepad has saved, with a mark at its beginning, can be read', async () => {
  const filePath = path.join(path.dirname(file), 'late-fee.json')
  fs.writeFileSync(filePath, `\uFEFF${JSON.stringify(pack('1.0.0'))}`)
  vi.spyOn(dialog, 'showOpenDialog').mockResolvedValueOnce({ canceled: false, filePaths: [filePath] })
  expect(await previewSkillFromFile()).toMatchObject({ status: 'ok' })
})

test.each([
  ['{"kind":"kestrane-notes","notes":[]}', '这是Kestrane的笔记文件，请到笔记页导入。已装的技能不受影响。'],
  ['{"name":"甲"}', '这不是一个技能包文件。已装的技能不受影响。'],
])('whoever has chosen %s hears that it is no skill, not that his program is too old', async (content, message) => {
  const filePath = path.join(path.dirname(file), 'other.json')
  fs.writeFileSync(filePath, content)
  vi.spyOn(dialog, 'showOpenDialog').mockResolvedValueOnce({ canceled: false, filePaths: [filePath] })
  expect(await previewSkillFromFile()).toEqual({ status: 'failed', message })
})

test('an older version is refused, the same one installed again and switched on', () => {
  registry.install(pack('1.10.0'), 'import')
  registry.setEnabled('late-fee', false)
  expect(registry.run('late-fee', { days: '4' })).toEqual({
    ok: false,
    message: '技能「滞纳金」已停用：这次没有计算。到技能页启用它就能用。',
  })
  expect(registry.install(pack('1.9.0'), 'import')).toMatchObject({
    message: expect.stringContaining('是 1.10.0，这个文件是更旧的 1.9.0'),
  })
  expect(registry.install(pack('1.10.0'), 'catalog')).toMatchObject({ status: 'ok', replaced: true })
  expect(registry.get('late-fee')).toMatchObject({ enabled: true, source: 'catalog' })
  const catalog = { generatedAt: '', skills: [pack('1.11.0'), pack('9.0.0', 'calc-court-fee')] }
  expect(registry.updatesAgainst(catalog)).toEqual([{ id: 'late-fee', name: '滞纳金', from: '1.10.0', to: '1.11.0' }])
})

test('a package that takes the place of a built-in one says so, and gives it back', () => {
  const count = registry.list().length
  expect(registry.prepare(pack('1.0.0', 'calc-court-fee'), 'import')).toMatchObject({
    replaces: { name: '诉讼费计算' },
  })
  expect(registry.uninstall('calc-court-fee')).toMatchObject({ status: 'error' })
  registry.install(pack('1.0.0', 'calc-court-fee'), 'import')
  expect([registry.list().length, registry.get('calc-court-fee')?.source]).toEqual([count, 'import'])
  expect(registry.uninstall('calc-court-fee')).toEqual({ status: 'ok' })
  expect(registry.get('calc-court-fee')?.source).toBe('builtin')
})

test('a damaged file is kept beside the new one, a broken entry left out, and a full disk told', () => {
  fs.writeFileSync(file, '{ "installed": [')
  registry.install(pack('1.0.0'), 'import')
  expect(fs.readFileSync(`${file}.damaged`, 'utf8')).toBe('{ "installed": [')
  const state = JSON.parse(fs.readFileSync(file, 'utf8'))
  fs.writeFileSync(file, JSON.stringify({ ...state, installed: [{ skill: { id: 'x' } }, ...state.installed] }))
  expect(registry.list().at(-1)?.skill.id).toBe('late-fee')
  const log = vi.spyOn(console, 'error').mockImplementation(() => {})
  fs.mkdirSync(`${file}.tmp/busy`, { recursive: true })
  expect(registry.uninstall('late-fee')).toEqual({
    status: 'error',
    message: '技能的改动没有保存成功，已装的技能保持原样。请检查磁盘空间后再试一次。',
  })
  expect(registry.get('late-fee')).not.toBeNull()
  log.mockRestore()
})

test('the checklists of contract review are skills, each point in one of them', () => {
  const playbooks = registry.list().filter(({ skill }) => skill.kind === 'playbook')
  const summaries = playbooks.map(({ skill }) => skill.summary)
  expect(summaries).toEqual([
    '通用合同的 10 条必查项。',
    '劳动合同的 10 条必查项。',
    '买卖合同的 7 条必查项。',
    '房屋租赁合同的 8 条必查项。',
  ])
})

test('of what ships with the program a colleague hears that he has it, and gets what was changed in it', () => {
  for (const { skill } of registry.list()) {
    const message = `「${skill.name}」随Kestrane分发，本机已经有了，不用再装。`
    expect(registry.prepare(structuredClone(skill), 'import')).toEqual({ status: 'error', message })
  }
  const [playbook] = registry.list().filter(({ skill }) => skill.kind === 'playbook')
  const changed = { ...playbook?.skill, summary: '本所用的清单。' }
  expect(registry.prepare(changed, 'import')).toMatchObject({ skill: changed })
})

test('a package of a newer release stays in the file, and calculators outlive a file that cannot be read', () => {
  const newer = { skill: { ...pack('2.0.0', 'newer-fee'), schemaVersion: 2 }, source: 'import', installedAt: '' }
  fs.writeFileSync(file, JSON.stringify({ disabledIds: [], installed: [newer] }))
  expect(registry.get('newer-fee')).toBeNull()
  registry.setEnabled('calc-court-fee', false)
  expect(JSON.parse(fs.readFileSync(file, 'utf8'))).toEqual({ disabledIds: ['calc-court-fee'], installed: [newer] })

  fs.rmSync(file)
  fs.mkdirSync(file)
  vi.spyOn(console, 'error').mockImplementation(() => {})
  expect(registry.run('calc-court-fee', { amount: '800000' })).toMatchObject({ ok: true })
  expect(() => registry.setEnabled('calc-court-fee', false)).toThrow('技能的改动没有保存成功')
})
