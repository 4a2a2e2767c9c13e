// Typed text outlives the program, and two windows never hold the same.

import fs from 'node:fs'
import path from 'node:path'
import { beforeEach, expect, test, vi } from 'vitest'
import { makeTestFolder } from './testFolder'

let folder: string
let windowIds: number[]

vi.mock('./appWindows', () => ({ listAppWindows: () => windowIds.map((id) => ({ id })) }))
vi.mock('electron', () => ({ app: { getPath: () => folder } }))

beforeEach(() => {
  folder = makeTestFolder()
  windowIds = [1, 2]
})

/** A new run of the program. */
async function start() {
  vi.resetModules()
  return import('./typedTexts')
}

test('a text belongs to its window until that lets go, is loaded again or gone', async () => {
  const { keepTyped, takeTyped, letGoTyped } = await start()
  const take = (windowId: number, heldIds: string[] = []) => takeTyped(windowId, 'note ', heldIds)?.value
  keepTyped(1, { id: 'a', place: 'note ', value: '起诉' })
  keepTyped(1, { id: 'b', place: 'note law-1', value: '别处' })
  expect(take(2)).toBeUndefined()
  expect(take(1, ['a'])).toBeUndefined()
  expect(take(1)).toBe('起诉')
  letGoTyped('a')
  expect(take(2)).toBe('起诉')
  windowIds = [1]
  expect(take(1)).toBe('起诉')
})

test('after a crash each window gets a text of its own, the newest first, and what was deleted stays away', async () => {
  const first = await start()
  first.keepTyped(1, { id: 'a', place: 'note ', value: '起诉' })
  first.keepTyped(1, { id: 'a', place: 'note ', value: '起诉状' })
  first.keepTyped(2, { id: 'b', place: 'note ', value: { title: '答辩' } })
  first.keepTyped(2, { id: 'c', place: 'shorthand case-1', value: '记录' })
  first.keepTyped(2, { id: 'd', place: 'note ', value: '保存过的' })
  first.keepTyped(2, { id: 'd', place: '', value: null })
  first.forgetTypedOf('case-1')

  const next = await start()
  expect(next.listTypedPlaces(1, '')).toEqual(['note '])
  const taken = [1, 2, 1].map((windowId) => next.takeTyped(windowId, 'note ', ['a', 'b'])?.value)
  expect(taken).toEqual([{ title: '答辩' }, '起诉状', undefined])
  expect((await start()).takeAllTyped(1, 'no', []).map(({ id }) => id)).toEqual(['a', 'b'])
})

test('what was written on an article that has moved waits there, and one that is open stays', async () => {
  const { keepTyped, letGoTyped, listTypedPlaces, setPlaceFinder, takeTyped } = await start()
  setPlaceFinder((place, begunAt) => (place === 'note rent-2' && begunAt <= new Date() ? 'note rent-3' : place))
  keepTyped(1, { id: 'a', place: 'note rent-2', value: '押金' })
  expect(listTypedPlaces(2, 'note ')).toEqual([])
  letGoTyped('a')
  expect(listTypedPlaces(2, 'note ')).toEqual(['note rent-3'])
  expect((await start()).takeTyped(2, 'note rent-3', [])?.value).toBe('押金')
  expect(takeTyped(2, 'note rent-2', [])).toBeNull()
})

test('what a full disk refuses waits in the program until it can be written', async () => {
  const { keepTyped, takeTyped, writeWaitingTexts } = await start()
  // Read once, before the folder is in the way.
  expect(takeTyped(1, 'note ', [])).toBeNull()
  fs.writeFileSync(path.join(folder, 'typed'), '')
  for (const id of ['a', 'b']) expect(() => keepTyped(1, { id, place: `note ${id}`, value: id })).toThrow()
  expect(writeWaitingTexts()).toBe(false)
  fs.rmSync(path.join(folder, 'typed'))
  keepTyped(1, { id: 'b', place: '', value: null })
  expect(writeWaitingTexts()).toBe(true)
  expect((await start()).takeAllTyped(1, 'note ', []).map(({ value }) => value)).toEqual(['a'])
})

test('no page writes beside the folder', async () => {
  const { keepTyped, writeWaitingTexts } = await start()
  expect(() => keepTyped(1, { id: '../applock', place: '', value: {} })).toThrow()
  expect(writeWaitingTexts()).toBe(true)
})
