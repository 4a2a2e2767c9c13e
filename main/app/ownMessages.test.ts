import { expect, test } from 'vitest'
import { addMaskTerm, setOwnMessages } from '../privacy/maskTermLists'
import { readOwnMessages } from './ownMessages'

test('a word that program and model need to understand each other is never hidden', () => {
  setOwnMessages(readOwnMessages)
  for (const word of ['value', 'method', 'folder_save_fact', 'clauseIndex', 'keywords', 'narrative', 'claims']) {
    expect(() => addMaskTerm('maskRedactTerms', word)).toThrow(`「${word}」是程序与模型之间的约定用语`)
  }
  const secrets = ['Apollo', 'zhangsan', 'A-7', '合同']
  for (const word of secrets) addMaskTerm('maskRedactTerms', word)
  expect(addMaskTerm('maskForceTerms', '青屿').maskRedactTerms).toEqual(secrets)
})
