// Pictures in an old Word file. They stand in the text like a character, or are anchored to it and lie beside.

import { isLargePicture } from './docxPictures'

/** What gives a character its picture. Where that lies in the stream of data follows. */
const PICTURE = Buffer.of(0x03, 0x6a)
/** In twentieths of a point. */
const CM = 2.54 / 1440

/** Whether these are the properties of a character that shows a large picture. */
export function showsLargePicture(properties: Buffer, data: Buffer): boolean {
  const place = properties.indexOf(PICTURE) + PICTURE.length
  if (place < PICTURE.length || place + 4 > properties.length) return false
  const picture = data.subarray(properties.readUInt32LE(place))
  if (picture.length < 36) return false
  // Behind its size stands the scale, in thousandths.
  const [width = 0, height = 0] = [28, 30].map(
    (edge) => (picture.readUInt16LE(edge) * picture.readUInt16LE(edge + 4) * CM) / 1000,
  )
  return isLargePicture(width, height)
}

/** Of those that are anchored in the body. */
export function countLargeAnchored(stream: Buffer, table: Buffer): number {
  const [anchors, drawings] = [0x1da, 0x22a].map((place) => {
    const start = stream.readUInt32LE(place)
    return table.subarray(start, start + stream.readUInt32LE(place + 4))
  }) as [Buffer, Buffer]
  // First the places in the text, one more than there are anchors.
  const count = Math.max(0, Math.floor((anchors.length - 4) / 30))
  return Array.from({ length: count }, (_, index) => anchors.subarray(4 * (count + 1) + 26 * index)).filter(
    (anchor) => {
      const [left = 0, top = 0, right = 0, bottom = 0] = [4, 8, 12, 16].map((place) => anchor.readInt32LE(place) * CM)
      return isLargePicture(right - left, bottom - top) && drawings.includes(pictureFrame(anchor.subarray(0, 4)))
    },
  ).length
}

/** How the drawing with this number begins when it is a picture, and no text box or line. */
function pictureFrame(number: Buffer): Buffer {
  return Buffer.concat([Buffer.from('b2040af008000000', 'hex'), number])
}
