import { fireEvent, render, screen } from '@testing-library/react'
import { useState } from 'react'
import { expect, test } from 'vitest'
import { TabBar } from './Tabs'

const tabs = [
  { id: 'account', label: '账号' },
  { id: 'general', label: '通用' },
  { id: 'data', label: '数据' },
]

function Settings() {
  const [selected, setSelected] = useState('general')
  return (
    <TabBar label="设置" tabIdPrefix="tab-" panelId="panel" tabs={tabs} selected={selected} onSelect={setSelected} />
  )
}

test('arrow keys choose the next tab, around both ends, and take the focus along', () => {
  render(<Settings />)
  const chosen = ['ArrowRight', 'ArrowRight', 'ArrowLeft', 'ArrowDown'].map((key) => {
    fireEvent.keyDown(screen.getByRole('tab', { selected: true }), { key })
    expect(document.activeElement).toBe(screen.getByRole('tab', { selected: true }))
    return document.activeElement?.id
  })
  expect(chosen).toEqual(['tab-data', 'tab-account', 'tab-data', 'tab-data'])
})
