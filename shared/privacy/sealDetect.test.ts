import { expect, test } from 'vitest'
import { detectSealBoxes, isSealRed, uniteBoxes } from './sealDetect'

type Rect = [x: number, y: number, width: number, height: number]

/** White paper with red areas. */
function drawPaper(width: number, height: number, areas: Rect[], alpha = 255) {
  const data = new Uint8ClampedArray(width * height * 4).fill(255)
  for (const [left, top, areaWidth, areaHeight] of areas) {
    for (let y = top; y < top + areaHeight; y++) {
      for (let x = left; x < left + areaWidth; x++) data.set([200, 30, 40, alpha], (y * width + x) * 4)
    }
  }
  return data
}

test('the red of a seal is told from print, skin and highlighter', () => {
  const colours: [number, number, number][] = [
    [200, 30, 40],
    [230, 120, 120],
    [90, 10, 10],
    [120, 85, 60],
    [255, 200, 0],
  ]
  expect(colours.map((colour) => isSealRed(...colour))).toEqual([true, true, false, false, false])
})

// Cells are 8 pixels wide on a page of 800 × 600, and 6 on one of 400 × 300.
const pages: { why: string; size: [number, number]; areas: Rect[]; alpha?: number; boxes: Rect[] }[] = [
  {
    why: 'a seal, one cell larger on each side',
    size: [800, 600],
    areas: [[400, 320, 80, 80]],
    boxes: [[392, 312, 96, 96]],
  },
  {
    why: 'the corner cuts the box only there',
    size: [800, 600],
    areas: [
      [0, 0, 80, 80],
      [760, 560, 40, 40],
    ],
    boxes: [
      [0, 0, 96, 96],
      [752, 552, 48, 48],
    ],
  },
  { why: 'a red title is too wide', size: [800, 600], areas: [[80, 80, 640, 24]], boxes: [] },
  { why: 'a single red cell is a mark', size: [400, 300], areas: [[60, 60, 6, 6]], boxes: [] },
  { why: 'two cells side by side are a region', size: [400, 300], areas: [[60, 60, 12, 6]], boxes: [[54, 54, 24, 18]] },
  {
    why: 'cells that touch at a corner are two marks',
    size: [400, 300],
    areas: [
      [60, 60, 6, 6],
      [66, 66, 6, 6],
    ],
    boxes: [],
  },
  { why: 'what is transparent has no colour', size: [400, 300], areas: [[60, 60, 60, 60]], alpha: 31, boxes: [] },
  { why: 'an image of 15 pixels holds no seal', size: [15, 400], areas: [[0, 0, 15, 400]], boxes: [] },
]
for (const {
  why,
  size: [width, height],
  areas,
  alpha,
  boxes,
} of pages) {
  test(why, () => {
    const found = detectSealBoxes(drawPaper(width, height, areas, alpha), width, height)
    expect(found).toEqual(boxes.map(([x, y, width, height]) => ({ x, y, width, height })))
  })
}

test('of seven seals the six largest are proposed, those of equal size in reading order', () => {
  const areas = [18, 24, 24, 24, 24, 24, 36].map((side, index): Rect => [12 + index * 54, 60, side, side])
  const found = detectSealBoxes(drawPaper(400, 300, areas), 400, 300)
  expect(found.map(({ x }) => x)).toEqual([330, 60, 114, 168, 222, 276])
})

test('the pieces of one seal are one box, also when only a third piece joins them', () => {
  const box = (x: number, y: number, width: number, height: number) => ({ x, y, width, height })
  const pieces = [box(0, 0, 40, 20), box(60, 0, 40, 20), box(200, 0, 40, 40), box(30, 10, 40, 60), box(100, 0, 20, 20)]
  expect(uniteBoxes(pieces)).toEqual([box(200, 0, 40, 40), box(0, 0, 100, 70), box(100, 0, 20, 20)])
})
