import { render, screen } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import { OcrScanNotice } from './OcrScanNotice'

const scan = { engine: 'vision', confidence: 0.87, pagesDone: 30, pagesTotal: 45, truncated: true }

test('the notice says who has read how much, and what is missing', () => {
  const { container, rerender } = render(<OcrScanNotice ocr={scan} suggestion="可以试试云端识别。" />)
  expect(container.textContent).toContain('文字由本机识别得来（已识 30/45 页 · 准确度 87%）')
  expect(container.textContent).toContain('一次最多 30 页')
  expect(screen.queryByRole('button')).toBeNull()
  const onCloudRetry = vi.fn()
  const cloud = { ...scan, engine: 'cloud-vlm', confidence: -1 }
  rerender(<OcrScanNotice ocr={cloud} suggestion="可以试试云端识别。" onCloudRetry={onCloudRetry} busy />)
  expect(container.textContent).toContain('文字由云端识别得来（已识 30/45 页）')
  expect(screen.getByRole('button', { name: '云端识别' })).toHaveProperty('ariaDisabled', 'true')
})
