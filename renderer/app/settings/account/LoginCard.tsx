import { type FormEvent, useEffect, useState } from 'react'
import { OTP_RATE_LIMIT } from '../../../../shared/account/account'
import { Actions } from '../../../ui/arrangement'
import { Button } from '../../../ui/Button'
import { TextField } from '../../../ui/fields'
import { SettingsCard } from '../SettingsCard'
import type { Act } from './AccountSyncSettings'
import styles from './account.module.css'

const PHONE_RE = /^1[3-9]\d{9}$/
const CODE_LENGTH = 6
const RESEND_WAIT_S = 60 / OTP_RATE_LIMIT.perMinute

/** Signs in with a code that the service texts to the phone. */
export function LoginCard({ act, isBusy }: { act: Act; isBusy: boolean }) {
  const [phone, setPhone] = useState('')
  const [code, setCode] = useState('')
  const [isCodeSent, setCodeSent] = useState(false)
  const [wait, startWait] = useCountdown()
  const requestCode = () =>
    act(async () => {
      await kestrane.requestAccountOtp(phone.trim())
      setCodeSent(true)
      startWait(RESEND_WAIT_S)
    }, '验证码已发送')
  const canRequest = !isBusy && wait === 0 && PHONE_RE.test(phone.trim())
  const canLogin = !isBusy && code.trim().length === CODE_LENGTH
  function submit(event: FormEvent) {
    event.preventDefault()
    if (isCodeSent && canLogin) void act(() => kestrane.accountLogin(phone.trim(), code.trim()), '已登录')
    else if (!isCodeSent && canRequest) void requestCode()
  }
  return (
    <SettingsCard title="账号">
      <p>
        <b>账号是可选的。</b>
        不登录，法律库、搜索、笔记、案件夹和导出都照常用。登录以后，笔记可以加密同步到你的另一台电脑，丢了的那台也能远程踢下线。
      </p>
      <form className={styles.login} onSubmit={submit}>
        <TextField
          label="手机号"
          placeholder="手机号"
          type="tel"
          autoComplete="tel"
          value={phone}
          onChange={setPhone}
        />
        {isCodeSent && (
          <TextField
            label="验证码"
            placeholder="验证码"
            inputMode="numeric"
            autoComplete="one-time-code"
            autoFocus
            className={styles.codeField}
            value={code}
            onChange={setCode}
          />
        )}
        <Actions>
          {isCodeSent && (
            <Button type="submit" variant="primary" disabled={!canLogin}>
              登录
            </Button>
          )}
          <Button variant={isCodeSent ? 'secondary' : 'primary'} disabled={!canRequest} onClick={() => requestCode()}>
            {wait > 0 ? `${wait}s 后可重发` : '获取验证码'}
          </Button>
        </Actions>
      </form>
    </SettingsCard>
  )
}

function useCountdown() {
  const [seconds, setSeconds] = useState(0)
  useEffect(() => {
    if (seconds === 0) return
    const timer = setTimeout(() => setSeconds(seconds - 1), 1000)
    return () => clearTimeout(timer)
  }, [seconds])
  return [seconds, setSeconds] as const
}
