import { fireEvent, render, screen } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import { DROP_DOCUMENT_HINT, isDocumentPath, isImportablePath, useFileDrop } from './fileDrops'
import { useAppStore } from './store'

test.each([
  ['/案件/起诉状.DOCX', true, true],
  ['/案件/法规.json', false, true],
  ['/案件/照片.png', false, false],
])('%s', (path, isDocument, isImportable) => {
  expect([isDocumentPath(path), isImportablePath(path)]).toEqual([isDocument, isImportable])
})

const onDrop = vi.fn()

function Target() {
  const { isDragOver, dropTarget } = useFileDrop({ accepts: isDocumentPath, hint: DROP_DOCUMENT_HINT, onDrop })
  return <output {...dropTarget}>{isDragOver ? '松开' : '拖入文件'}</output>
}

test('a drop hands over the files that fit, and names those that don’t', () => {
  const getPathForFile = (file: { path?: string }) => {
    if (file.path === undefined) throw new Error('no file on the disk')
    return file.path
  }
  vi.stubGlobal('kestrane', { getPathForFile })
  render(<Target />)
  const target = screen.getByRole('status')
  const files = [{ path: '/b.pdf' }, {}, { path: '' }, { path: '/x.png' }, { path: '/a.txt' }]

  fireEvent.dragOver(target, { dataTransfer: { types: ['Files'] } })
  expect(target.textContent).toBe('松开')
  // False: the window must not open the file itself.
  expect(fireEvent.drop(target, { dataTransfer: { types: ['Files'], files } })).toBe(false)
  expect(onDrop).toHaveBeenCalledExactlyOnceWith(['/b.pdf', '/a.txt'])
  expect(target.textContent).toBe('拖入文件')
  expect(useAppStore.getState().toasts.at(-1)?.message).toBe(`这 1 个文件没有读入：x.png。${DROP_DOCUMENT_HINT}`)

  fireEvent.drop(target, { dataTransfer: { types: ['Files'], files: [{}] } })
  expect(onDrop).toHaveBeenCalledOnce()
  expect(useAppStore.getState().toasts.at(-1)?.message).toBe(DROP_DOCUMENT_HINT)
})
