// Makes of an image file what the notes store: at most 1600 pixels on the longer edge, as PNG or JPEG. The long screenshot of a
// chat is stored in pieces: in one it would be reduced to a strip that nobody can read.

import fs from 'node:fs/promises'
import path from 'node:path'
import { crc32 } from 'node:zlib'
import type { Canvas } from '@napi-rs/canvas'

export type EncodedImage = { data: Buffer; mime: string; width: number; height: number }

const MAX_EDGE = 1600
const JPEG_QUALITY = 82

/** Most pictures are one. A file named ".png" stays PNG, for the sharpness and transparency of screenshots; every other becomes
 *  JPEG. Throws a sentence for the user when the picture can't be read whole. */
export async function compressImage(filePath: string): Promise<EncodedImage[]> {
  const canvases = await drawReduced(await fs.readFile(filePath))
  if (!canvases) throw new Error('读不出这张图片，其他附件不受影响。换一张 PNG 或 JPG 再试。')
  const isPng = path.extname(filePath).toLowerCase() === '.png'
  const images: EncodedImage[] = []
  for (const canvas of canvases) {
    const data = isPng ? await canvas.encode('png') : await encodeJpeg(canvas)
    if (data.length === 0) throw new Error('没能把这张图片转成可发送的格式，材料没有发出。换一张 PNG 或 JPG 再试。')
    images.push({ data, mime: isPng ? 'image/png' : 'image/jpeg', width: canvas.width, height: canvas.height })
  }
  return images
}

/** From top to bottom. The decoder turns a photo as its camera noted. Null for what it can't read. */
async function drawReduced(file: Buffer): Promise<Canvas[] | null> {
  // Loaded with the first picture, since the program starts faster without it.
  const { createCanvas, loadImage } = await import('@napi-rs/canvas')
  const image = await loadImage(file).catch(() => null)
  if (!image) return null
  const { width } = image
  const canvases = cutLongPicture(image).map(({ top, height }) => {
    const scale = Math.min(1, MAX_EDGE / Math.max(width, height))
    const canvas = createCanvas(Math.max(1, Math.round(width * scale)), Math.max(1, Math.round(height * scale)))
    const context = canvas.getContext('2d')
    context.imageSmoothingQuality = 'high'
    context.drawImage(image, 0, top, width, height, 0, 0, canvas.width, canvas.height)
    return canvas
  })
  return isWhole(file, canvases) ? canvases : null
}

type Piece = { top: number; height: number }

function cutLongPicture({ width, height }: { width: number; height: number }): Piece[] {
  if (height <= 3 * width) return [{ top: 0, height }]
  // A line of text that one piece cuts through is whole in the other.
  const overlap = Math.round(width / 15)
  const count = Math.ceil((height - overlap) / (Math.max(MAX_EDGE, 1.5 * width) - overlap))
  const pieceHeight = Math.ceil((height + (count - 1) * overlap) / count)
  return Array.from({ length: count }, (_, index) => {
    const top = index * (pieceHeight - overlap)
    return { top, height: Math.min(pieceHeight, height - top) }
  })
}

/** The decoder takes a file that breaks off and leaves the rest of the picture clear, without an error. */
function isWhole(file: Buffer, canvases: Canvas[]): boolean {
  const signature = file.toString('latin1', 0, 4)
  if (signature === '\x89PNG') return hasSoundChunks(file)
  if (signature === 'RIFF') return file.length >= file.readUInt32LE(4) + 8
  // A JPEG has no transparency, and what is missing reaches a corner however the photo was turned.
  return !signature.startsWith('\xff\xd8') || (hasJpegEnd(file) && canvases.every(hasOpaqueCorners))
}

const PNG_SIGNATURE_LENGTH = 8

/** A PNG is a list of chunks: length, kind, data, checksum. The last kind is IEND. */
function hasSoundChunks(file: Buffer): boolean {
  let place = PNG_SIGNATURE_LENGTH
  while (place + 12 <= file.length) {
    const end = place + 8 + file.readUInt32BE(place)
    if (end + 4 > file.length || crc32(file.subarray(place + 4, end)) !== file.readUInt32BE(end)) return false
    if (file.toString('latin1', place + 4, place + 8) === 'IEND') return true
    place = end + 4
  }
  return false
}

const JPEG_END = 0xd9

/** The end of the picture itself: a thumbnail within it has one of its own. A JPEG is a list of segments: 0xFF, kind, length,
 *  data. Pixels follow some of them without a length. */
function hasJpegEnd(file: Buffer): boolean {
  let place = findJpegSegment(file, 2)
  while (place + 4 <= file.length && file[place + 1] !== JPEG_END) {
    place = findJpegSegment(file, place + 2 + file.readUInt16BE(place + 2))
  }
  return file[place + 1] === JPEG_END
}

/** Among pixels 0xFF is followed by 0, and the marks from 0xD0 to 0xD7 only part them. */
function findJpegSegment(file: Buffer, start: number): number {
  let place = file.indexOf(0xff, start)
  while (place !== -1) {
    const kind = file[place + 1] ?? 0
    if (kind !== 0 && kind !== 0xff && (kind < 0xd0 || kind > 0xd7)) return place
    place = file.indexOf(0xff, place + 1)
  }
  return file.length
}

function hasOpaqueCorners(canvas: Canvas): boolean {
  const corners = [0, canvas.width - 1].flatMap((x) => [0, canvas.height - 1].map((y) => [x, y] as const))
  return corners.every(([x, y]) => canvas.getContext('2d').getImageData(x, y, 1, 1).data[3] === 255)
}

/** JPEG would show clear parts black: white goes under them. */
function encodeJpeg(canvas: Canvas): Promise<Buffer> {
  const context = canvas.getContext('2d')
  context.globalCompositeOperation = 'destination-over'
  context.fillStyle = 'white'
  context.fillRect(0, 0, canvas.width, canvas.height)
  return canvas.encode('jpeg', JPEG_QUALITY)
}
