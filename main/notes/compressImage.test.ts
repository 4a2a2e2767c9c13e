// Real pictures in a real folder, made by the same library that reads them.

import fs from 'node:fs'
import os from 'node:os'
import path from 'node:path'
import { createCanvas, loadImage } from '@napi-rs/canvas'
import { afterAll, expect, test } from 'vitest'
import { compressImage } from './compressImage'

const folder = fs.mkdtempSync(path.join(os.tmpdir(), 'kestrane-images-'))
afterAll(() => fs.rmSync(folder, { recursive: true }))

/** A picture whose upper left quarter is red and whose rest is clear. */
function drawPicture(format: 'png' | 'jpeg' | 'webp', width: number, height: number): Buffer {
  const canvas = createCanvas(width, height)
  const context = canvas.getContext('2d')
  context.fillStyle = 'red'
  context.fillRect(0, 0, width / 2, height / 2)
  return format === 'png' ? canvas.encodeSync('png') : canvas.encodeSync(format)
}

function compressAll(fileName: string, content: Buffer) {
  const file = path.join(folder, fileName)
  fs.writeFileSync(file, content)
  return compressImage(file)
}

async function compress(fileName: string, content: Buffer) {
  const [image, ...others] = await compressAll(fileName, content)
  if (!image || others.length) throw new Error(`Not one image: ${fileName}`)
  return image
}

/** The colour in the middle of each quarter: upper left, upper right, lower left, lower right. */
async function readQuarters(data: Buffer): Promise<string[]> {
  const image = await loadImage(data)
  const context = createCanvas(image.width, image.height).getContext('2d')
  context.drawImage(image, 0, 0)
  return [0.25, 0.75].flatMap((y) =>
    [0.25, 0.75].map((x) => {
      const [red = 0, green = 0, , alpha] = context.getImageData(image.width * x, image.height * y, 1, 1).data
      if (alpha === 0) return 'clear'
      return red > 200 && green < 50 ? 'red' : red > 200 && green > 200 ? 'white' : 'other'
    }),
  )
}

const sizes = [
  { why: 'a photo is reduced', name: 'a.JPG', from: [4000, 3000], to: [1600, 1200], mime: 'image/jpeg' },
  { why: 'an upright one by its height', name: 'b.PNG', from: [1000, 3000], to: [533, 1600], mime: 'image/png' },
  { why: 'a small one keeps its size', name: 'c.webp', from: [1600, 900], to: [1600, 900], mime: 'image/jpeg' },
  { why: 'a line stays a line', name: 'd.png', from: [4000, 1], to: [1600, 1], mime: 'image/png' },
] as const
for (const { why, name, from, to, mime } of sizes) {
  test(`${why}, in the format of its name: ${name}`, async () => {
    const { data, ...image } = await compress(name, drawPicture('png', from[0], from[1]))
    expect(image).toEqual({ mime, width: to[0], height: to[1] })
    const stored = await loadImage(data)
    expect([stored.width, stored.height]).toEqual(to)
    expect(data.subarray(1, 4).toString() === 'PNG').toBe(mime === 'image/png')
  })
}

test('the long screenshot of a chat stays readable: it comes in pieces that show all of it', async () => {
  const chat = createCanvas(1080, 9000)
  const context = chat.getContext('2d')
  for (let top = 0; top < 9000; top += 20) {
    context.fillStyle = `rgb(${top / 40}, 0, 0)`
    context.fillRect(0, top, 1080, 20)
  }
  const pieces = await compressAll('chat.png', chat.encodeSync('png'))
  const shades = new Set<number>()
  for (const { data, width, height } of pieces) {
    expect(width).toBeGreaterThan(1000)
    expect(height).toBeLessThanOrEqual(1600)
    const image = await loadImage(data)
    const drawn = createCanvas(width, height).getContext('2d')
    drawn.drawImage(image, 0, 0)
    for (let y = 0; y < height; y++) shades.add(drawn.getImageData(0, y, 1, 1).data[0] ?? 0)
  }
  expect(shades.size).toBe(226)
})

test('clear parts stay clear in a PNG and become white in a JPEG', async () => {
  const picture = drawPicture('png', 40, 40)
  expect(await readQuarters((await compress('clear.png', picture)).data)).toEqual(['red', 'clear', 'clear', 'clear'])
  expect(await readQuarters((await compress('clear.jpg', picture)).data)).toEqual(['red', 'white', 'white', 'white'])
})

test('a photo is turned as the camera was held', async () => {
  const photo = (await compress('white.jpg', drawPicture('png', 4000, 2000))).data
  const turnedRight = 6
  const exif = Buffer.from(`ffe100224578696600004d4d002a00000008000101120003000000010000000000000000`, 'hex')
  exif.writeUInt16BE(turnedRight, 28)
  const { data, width, height } = await compress(
    'turned.jpg',
    Buffer.concat([photo.subarray(0, 2), exif, photo.subarray(2)]),
  )
  expect([width, height]).toEqual([800, 1600])
  expect(await readQuarters(data)).toEqual(['white', 'red', 'white', 'white'])
})

test('a file that is no picture, or only the beginning of one, is refused', async () => {
  const cutOff = (format: 'png' | 'jpeg' | 'webp') => {
    const picture = drawPicture(format, 800, 600)
    return picture.subarray(0, picture.length - 8)
  }
  const damaged = drawPicture('png', 800, 600)
  damaged.fill(0, damaged.length - 40, damaged.length - 20)
  const files = {
    'a.png': cutOff('png'),
    'damaged.png': damaged,
    'b.jpg': cutOff('jpeg'),
    'c.webp': cutOff('webp'),
    'd.heic': Buffer.from('text'),
    'e.jpg': Buffer.alloc(0),
  }
  for (const [name, content] of Object.entries(files)) {
    await expect(compress(name, content), name).rejects.toThrow(
      '读不出这张图片，其他附件不受影响。换一张 PNG 或 JPG 再试。',
    )
  }
})

test('a photo that comes in ever finer layers lacks none, though its thumbnail is whole', async () => {
  const photo = Buffer.from(LAYERED_JPEG, 'base64')
  const head = Buffer.from([0xff, 0xe2, 0, 0])
  head.writeUInt16BE(photo.length + 2, 2)
  const withThumbnail = Buffer.concat([photo.subarray(0, 2), head, photo, photo.subarray(2)])
  expect(await compress('layers.jpg', withThumbnail)).toMatchObject({ width: 16, height: 16 })
  const cutOff = withThumbnail.subarray(0, withThumbnail.length - 150)
  await expect(compress('cut.jpg', cutOff)).rejects.toThrow('读不出这张图片')
})

/** 16 by 16 pixels. The library that draws the other pictures writes no such files. */
const LAYERED_JPEG = `
  /9j/4AAQSkZJRgABAQAAAQABAAD/2wBDABsSFBcUERsXFhceHBsgKEIrKCUlKFE6PTBCYFVlZF9VXVtqeJmBanGQc1tdhbWGkJ6jq62rZ4C8ybqm
  x5moq6T/2wBDARweHigjKE4rK06kbl1upKSkpKSkpKSkpKSkpKSkpKSkpKSkpKSkpKSkpKSkpKSkpKSkpKSkpKSkpKSkpKSkpKT/wgARCAAQABAD
  ASIAAhEBAxEB/8QAFQABAQAAAAAAAAAAAAAAAAAAAAP/xAAVAQEBAAAAAAAAAAAAAAAAAAACBP/aAAwDAQACEAMQAAABqBT/AP/EABUQAQEAAAAA
  AAAAAAAAAAAAAAAz/9oACAEBAAEFAoIIIP/EABYRAQEBAAAAAAAAAAAAAAAAADEA8P/aAAgBAwEBPwFzf//EABQRAQAAAAAAAAAAAAAAAAAAAAD/
  2gAIAQIBAT8Bf//EABYQAAMAAAAAAAAAAAAAAAAAAAARUf/aAAgBAQAGPwKsrKys/8QAFxAAAwEAAAAAAAAAAAAAAAAAABEh8P/aAAgBAQABPyHO
  IziM4jOI/9oADAMBAAIAAwAAABDz/8QAGhEAAQUBAAAAAAAAAAAAAAAAEQAhgZGhsf/aAAgBAwEBPxCxhnBq/8QAFhEBAQEAAAAAAAAAAAAAAAAA
  MQDw/9oACAECAQE/EDF//8QAGBAAAgMAAAAAAAAAAAAAAAAAAEFRkfD/2gAIAQEAAT8Q2RcmyLk2RcmyLk//2Q==`
