// A new sync password, typed twice.

import { useState } from 'react'
import { MIN_SYNC_PASSWORD_LENGTH } from '../../../../shared/account/account'
import { Hint } from '../../../ui/arrangement'
import { TextField } from '../../../ui/fields'

export function usePassphrase() {
  const [first, setFirst] = useState('')
  const [second, setSecond] = useState('')
  const isSound = first.length >= MIN_SYNC_PASSWORD_LENGTH && first === second
  return { first, setFirst, second, setSecond, isSound }
}

type PassphraseFieldsProps = ReturnType<typeof usePassphrase> & { autoFocus?: boolean }

export function PassphraseFields({ first, setFirst, second, setSecond, autoFocus }: PassphraseFieldsProps) {
  const isShort = first !== '' && first.length < MIN_SYNC_PASSWORD_LENGTH
  return (
    <>
      <TextField
        label="同步口令（至少 8 位）"
        type="password"
        autoComplete="new-password"
        autoFocus={autoFocus}
        value={first}
        onChange={setFirst}
      />
      <TextField label="再输一次" type="password" autoComplete="new-password" value={second} onChange={setSecond} />
      {isShort && <Hint role="status">这把口令锁着你的数据，太短等于没锁。</Hint>}
      {second !== '' && second !== first && <Hint role="status">两次输入不一样。</Hint>}
    </>
  )
}
