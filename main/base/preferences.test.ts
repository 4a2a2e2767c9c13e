// The privacy switches live in this file: none may fall back to its default by accident.

import fs from 'node:fs'
import path from 'node:path'
import { app } from 'electron'
import { beforeEach, expect, test, vi } from 'vitest'
import type { Preferences } from '../../shared/app/app'
import {
  getPreferences,
  grantAiCloudConsent,
  hasAiCloudConsent,
  lawyerProfile,
  maskForceTerms,
  maskRedactTerms,
  setPreferences,
} from './preferences'
import { makeTestFolder } from './testFolder'

let file: string

beforeEach(() => {
  const folder = makeTestFolder()
  app.setPath('userData', folder)
  file = path.join(folder, 'preferences.json')
})

test('a new installation has every default, and what is stored covers single keys', () => {
  expect(getPreferences()).toMatchObject({ aiMaskIdentifiers: true, aiLocalOnly: false, aiDefaultTier: 'fast' })

  fs.writeFileSync(file, '{ "aiLocalOnly": true, "fromANewerVersion": [1] }')
  setPreferences({ aiHoldOnRisks: false })
  expect(getPreferences()).toMatchObject({ aiLocalOnly: true, aiHoldOnRisks: false, aiMaskIdentifiers: true })
  expect(JSON.parse(fs.readFileSync(file, 'utf8'))).toMatchObject({ fromANewerVersion: [1] })
})

test.each(['', '{ "aiLocalOnly": tr', 'null', '[true]', '"text"'])(
  'a file that holds %j gives the defaults, and nothing goes to the cloud until the user allows it again',
  (text) => {
    const defaults = getPreferences()
    fs.writeFileSync(file, text)
    expect(Object.keys(getPreferences())).toEqual(Object.keys(defaults))
    expect(getPreferences()).toMatchObject({ aiLocalOnly: true, aiMaskIdentifiers: true, aiHoldOnRisks: true })
    setPreferences({ aiHoldOnRisks: false })
    expect(getPreferences()).toMatchObject({ aiLocalOnly: true, aiHoldOnRisks: false })
    expect(setPreferences({ aiLocalOnly: false }).aiLocalOnly).toBe(false)
  },
)

test('a damaged file costs none of the words that are never sent', () => {
  setPreferences({ maskForceTerms: ['星海项目'], maskRedactTerms: ['内部代号A-7'], aiOverseasDisabled: true })
  fs.writeFileSync(file, fs.readFileSync(file, 'utf8').slice(0, 99))
  expect(getPreferences()).toMatchObject({ aiLocalOnly: true, aiOverseasDisabled: true })
  setPreferences({ aiLocalOnly: false })
  expect([maskForceTerms(), maskRedactTerms()]).toEqual([['星海项目'], ['内部代号A-7']])
})

test('a refused write answers what is really stored', () => {
  setPreferences({ aiLocalOnly: true })
  const error = vi.spyOn(console, 'error').mockReturnValue()
  fs.mkdirSync(`${file}.tmp`)
  expect(setPreferences({ aiLocalOnly: false }).aiLocalOnly).toBe(true)
  expect(error).toHaveBeenCalledWith('Failed to save preferences:', expect.anything())
  error.mockRestore()
})

test('pasted term lists are cleaned when they are read and stored as they came', () => {
  const pasted = [
    ' 张三 ',
    '张三',
    '甲',
    '长'.repeat(41),
    7,
    ...Array.from({ length: 150 }, (_, index) => `公司${index}`),
  ]
  setPreferences({ maskForceTerms: pasted, maskRedactTerms: 'no list' } as unknown as Partial<Preferences>)
  expect(maskForceTerms()).toHaveLength(100)
  expect(maskForceTerms().slice(0, 2)).toEqual(['张三', '公司0'])
  expect(maskRedactTerms()).toEqual([])
  expect(getPreferences().maskForceTerms).toEqual(pasted)
})

test('the lawyer profile is cleaned on its way in', () => {
  const given = { name: ' 王律师 ', secret: 'x' }
  const stored = setPreferences({ lawyerProfile: given } as unknown as Partial<Preferences>).lawyerProfile
  expect(stored).toEqual({
    name: '王律师',
    firm: '',
    title: '',
    phone: '',
    payeeName: '',
    payeeAccount: '',
    payeeBank: '',
  })
  expect(lawyerProfile()).toEqual(stored)
})

test('consent to one provider leaves the others as they are', () => {
  grantAiCloudConsent('qwen')
  grantAiCloudConsent('openrouter')
  expect(['qwen', 'openrouter', 'deepseek', 'constructor'].map(hasAiCloudConsent)).toEqual([true, true, false, false])
})
