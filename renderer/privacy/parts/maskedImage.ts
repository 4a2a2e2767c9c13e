// The picture that the user blacks out, and what is sent of it. All places are pixels of the image.

import type { SealBox } from '../../../shared/privacy/sealDetect'

export type Point = { x: number; y: number }
export type Box = SealBox

/** A smaller one is a slip of the hand. */
const MIN_BOX_SIDE = 4
/** A line of text in a scanned page. */
const BAND_SHARE = 0.03
const MIN_BAND_HEIGHT = 18

export function spanBox(one: Point, other: Point): Box {
  return {
    x: Math.min(one.x, other.x),
    y: Math.min(one.y, other.y),
    width: Math.abs(one.x - other.x),
    height: Math.abs(one.y - other.y),
  }
}

export function isLargeEnough({ width, height }: Box): boolean {
  return width > MIN_BOX_SIDE && height > MIN_BOX_SIDE
}

/** Covers a whole line. */
export function bandAt({ y }: Point, image: { width: number; height: number }): Box {
  const height = Math.max(MIN_BAND_HEIGHT, Math.round(image.height * BAND_SHARE))
  return { x: 0, y: Math.max(0, y - height / 2), width: image.width, height }
}

export function isInside({ x, y }: Point, box: Box): boolean {
  return x >= box.x && x <= box.x + box.width && y >= box.y && y <= box.y + box.height
}

/** The middle of the seal, where its words stand, lies under a single box. */
export function isSealCovered(seal: SealBox, boxes: Box[]): boolean {
  return boxes.some(
    (box) =>
      box.x <= seal.x + 0.2 * seal.width &&
      box.y <= seal.y + 0.2 * seal.height &&
      box.x + box.width >= seal.x + 0.8 * seal.width &&
      box.y + box.height >= seal.y + 0.8 * seal.height,
  )
}

type Work = { boxes: Box[]; drawn?: Box | null; seals?: SealBox[] }

/** `drawn` is the box under the hand; `seals` are outlined. What is sent has neither. */
export function drawMaskedImage(canvas: HTMLCanvasElement, image: HTMLImageElement, { boxes, drawn, seals }: Work) {
  const context = canvas.getContext('2d')
  if (!context) return
  // What is transparent would come out black in a JPEG.
  context.fillStyle = '#fff'
  context.fillRect(0, 0, canvas.width, canvas.height)
  context.drawImage(image, 0, 0, canvas.width, canvas.height)
  const lineWidth = Math.max(2, Math.round(canvas.width / 400))
  context.lineWidth = lineWidth
  context.setLineDash([3 * lineWidth, 2 * lineWidth])
  context.strokeStyle = '#ff9f0a'
  for (const { x, y, width, height } of seals ?? []) context.strokeRect(x, y, width, height)
  context.fillStyle = '#000'
  for (const { x, y, width, height } of boxes) context.fillRect(x, y, width, height)
  if (!drawn) return
  context.fillStyle = 'rgb(0 0 0 / 55%)'
  context.fillRect(drawn.x, drawn.y, drawn.width, drawn.height)
}
