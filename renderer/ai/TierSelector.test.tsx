import { act, fireEvent, render, renderHook, screen, waitFor } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import type { AiSettingsView } from '../../shared/ai/settings'
import type { Preferences } from '../../shared/app/app'
import { stubBridge } from '../app/testBridge'
import { TierSelector } from './TierSelector'
import { useAnswerTier } from './useAnswerTier'

const choose = (name: string) => screen.getByRole('radio', { name })

test('a forbidden tier says why, and the arrows pass it by', () => {
  stubBridge({})
  const onChange = vi.fn()
  const { rerender } = render(<TierSelector value="fast" onChange={onChange} overseasDisabled localOnly={false} />)
  expect(choose('深度').title).toContain('深度档不走境外通道')
  fireEvent.click(choose('深度'))
  expect(onChange).not.toHaveBeenCalled()
  fireEvent.keyDown(choose('快答'), { key: 'ArrowRight' })
  expect(document.activeElement).toBe(choose('长文'))
  rerender(<TierSelector value="long" onChange={onChange} overseasDisabled localOnly={false} />)
  fireEvent.keyDown(choose('长文'), { key: 'ArrowRight' })
  expect(onChange.mock.calls).toEqual([['long'], ['fast']])
})

test('the deep tier explains where the material goes', () => {
  stubBridge({})
  render(<TierSelector value="deep" onChange={() => {}} overseasDisabled={false} localOnly={false} />)
  fireEvent.click(screen.getByRole('button', { name: '深度档说明' }))
  expect(screen.getByRole('dialog').textContent).toContain('由你自己选')
})

test("with the user's own model no tier claims a road abroad that nothing takes", async () => {
  stubBridge({ getAiSettings: async () => ({ provider: 'qwen' }) as AiSettingsView })
  render(<TierSelector value="deep" onChange={() => {}} overseasDisabled={false} localOnly={false} />)
  await waitFor(() => expect(choose('深度').title).toContain('三档都由它回答'))
  fireEvent.click(screen.getByRole('button', { name: '深度档说明' }))
  expect(screen.getByRole('dialog').textContent).not.toContain('经由境外')
})

const settings = { aiDefaultTier: 'long', aiOverseasDisabled: true, aiLocalOnly: false } as Preferences

test('without a choice a feature starts with the default, and nothing is stored', async () => {
  stubBridge({ getPreferences: async () => settings })
  const { result } = renderHook(() => useAnswerTier('qa'))
  await waitFor(() => expect(result.current.tier).toBe('long'))
  expect(localStorage.length).toBe(0)
  act(() => result.current.setTier('fast'))
  expect([result.current.tier, localStorage.getItem('kestrane-tier-qa')]).toEqual(['fast', 'fast'])
})

test('a stored tier that the settings forbid becomes the fast one', async () => {
  localStorage.setItem('kestrane-tier-qa', 'deep')
  stubBridge({ getPreferences: async () => settings })
  const { result } = renderHook(() => useAnswerTier('qa'))
  expect(result.current.tier).toBe('deep')
  await waitFor(() => expect(result.current.tier).toBe('fast'))
  expect(localStorage.getItem('kestrane-tier-qa')).toBe('fast')
})
