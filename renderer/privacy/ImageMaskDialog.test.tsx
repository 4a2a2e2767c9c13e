// What the user blacks out isn't in the image that is sent. The page of these tests can't draw: the canvas of the main
// process does it here.

import { act, fireEvent, render, screen } from '@testing-library/react'
import { beforeEach, expect, test, vi } from 'vitest'
import { stubBridge } from '../app/testBridge'
import { ImageMaskDialog } from './ImageMaskDialog'

/** What these tests need of the canvas, whose types the pages leave out. */
type Drawing = {
  width: number
  height: number
  getContext(kind: '2d'): CanvasRenderingContext2D
  toDataURL(type: string, quality?: number): string
}
type CanvasModule = {
  createCanvas(width: number, height: number): Drawing
  loadImage(source: string): Promise<CanvasImageSource>
  Image: typeof Image
}
const { createCanvas, loadImage, Image: DrawableImage } = await vi.importActual<CanvasModule>('@napi-rs/canvas')

const WIDTH = 800
const HEIGHT = 1000

/** Paper with a round seal, transparent at its foot. */
function drawScan(): string {
  const canvas = createCanvas(WIDTH, HEIGHT)
  const context = canvas.getContext('2d')
  context.fillStyle = '#eeeeee'
  context.fillRect(0, 0, WIDTH, 900)
  context.fillStyle = '#c8242c'
  context.beginPath()
  context.arc(600, 700, 80, 0, 7)
  context.fill()
  return canvas.toDataURL('image/png')
}

let sent: string | null | undefined

beforeEach(async () => {
  sent = undefined
  vi.stubGlobal('Image', DrawableImage)
  const drawings = new WeakMap<HTMLCanvasElement, Drawing>()
  const drawingOf = (canvas: HTMLCanvasElement) => {
    const drawing = drawings.get(canvas) ?? createCanvas(canvas.width, canvas.height)
    drawings.set(canvas, drawing)
    return drawing
  }
  vi.spyOn(HTMLCanvasElement.prototype, 'getContext').mockImplementation(function (this: HTMLCanvasElement) {
    return drawingOf(this).getContext('2d') as never
  })
  vi.spyOn(HTMLCanvasElement.prototype, 'toDataURL').mockImplementation(function (
    this: HTMLCanvasElement,
    type,
    quality,
  ) {
    return drawingOf(this).toDataURL(type ?? '', quality)
  })
  // Shown at half its size.
  vi.spyOn(HTMLCanvasElement.prototype, 'getBoundingClientRect').mockReturnValue(
    new DOMRect(0, 0, WIDTH / 2, HEIGHT / 2),
  )
  HTMLCanvasElement.prototype.setPointerCapture = () => {}

  const push = stubBridge({
    repeatPrivacyQuestion: async () => 'one',
    respondImagePreview: async (_id, redacted) => {
      sent = redacted
    },
  })
  render(<ImageMaskDialog />)
  await act(async () => push.onImagePreview({ id: 'one', dataUrl: drawScan(), host: 'api.example.cn' }))
  await vi.waitFor(() => screen.getByLabelText('拖拽涂黑敏感区域'), 10_000)
})

const canvas = () => screen.getByLabelText('拖拽涂黑敏感区域')
const click = (name: string) => fireEvent.click(screen.getByRole('button', { name }))
/** In pixels of the screen. */
function drag(from: [number, number], to: [number, number]) {
  fireEvent.pointerDown(canvas(), { clientX: from[0], clientY: from[1], button: 0 })
  fireEvent.pointerMove(canvas(), { clientX: to[0], clientY: to[1] })
  fireEvent.lostPointerCapture(canvas())
}

/** The brightness of red, green and blue at places of the image that was sent. */
async function readSent(...places: [number, number][]): Promise<string[]> {
  const context = createCanvas(WIDTH, HEIGHT).getContext('2d')
  context.drawImage(await loadImage(sent ?? ''), 0, 0)
  return places.map(([x, y]) => {
    const [r = 0, g = 0, b = 0] = context.getImageData(x, y, 1, 1).data
    if (r > 1.5 * g) return 'red'
    return r + g + b < 60 ? 'black' : r + g + b > 750 ? 'white' : 'paper'
  })
}

test('what was dragged over, a line and the seal are black in the image that is sent', async () => {
  expect(screen.getByText('尚未遮盖')).toBeTruthy()
  drag([50, 50], [100, 70])
  drag([150, 50], [152, 90])
  fireEvent.doubleClick(canvas(), { clientX: 10, clientY: 200 })
  click('遮盖 1 处印章')
  expect(screen.queryByRole('button', { name: /处印章/ })).toBeNull()
  click('遮盖 3 处后发送')
  expect(sent).toMatch(/^data:image\/jpeg;base64,/)
  const places: [number, number][] = [
    [150, 120],
    [302, 120],
    [700, 400],
    [600, 700],
    [400, 600],
    [400, 950],
  ]
  expect(await readSent(...places)).toEqual(['black', 'paper', 'black', 'black', 'paper', 'white'])
  expect(screen.queryByRole('dialog')).toBeNull()
})

test('a cover goes by a click on it or by undo, and outlines are never sent', async () => {
  drag([50, 50], [100, 70])
  drag([140, 90], [90, 60])
  fireEvent.pointerDown(canvas(), { clientX: 95, clientY: 65, button: 0 })
  expect(screen.getByText('已遮盖 1 处')).toBeTruthy()
  fireEvent.keyDown(window, { key: 'Z', ctrlKey: true })
  fireEvent.keyDown(window, { key: 'z', metaKey: true })
  expect(screen.getByText('尚未遮盖')).toBeTruthy()
  click('不遮盖，直接发送')
  expect(await readSent([150, 120], [600, 700], [512, 612])).toEqual(['paper', 'red', 'paper'])
})

test('closing the dialog sends nothing', () => {
  fireEvent.keyDown(window, { key: 'Escape' })
  expect(sent).toBeNull()
})
