// Proposes where a red seal may lie in an image, by colour alone. The user decides what is blacked out.

/** In pixels of the image. */
export type SealBox = { x: number; y: number; width: number; height: number }

const MIN_SIDE = 16
const MIN_ALPHA = 32
/** Of the pixels of a red cell. */
const CELL_RED_RATIO = 0.18
const MIN_REGION_CELLS = 2
/** Of the whole image. */
const MIN_AREA_RATIO = 0.0008
/** A seal is about as wide as it is high; a red title isn't. */
const MAX_ASPECT = 3.2
const MAX_PROPOSALS = 6

/**
 * The largest first. `data` holds red, green, blue and alpha of each pixel, row by row. Ring, words and star of one seal
 * may be boxes of their own: see `uniteBoxes`.
 */
export function detectSealBoxes(
  data: Uint8Array | Uint8ClampedArray,
  width: number,
  height: number,
  maxCount = MAX_PROPOSALS,
): SealBox[] {
  if (width < MIN_SIDE || height < MIN_SIDE) return []
  const cellSize = Math.max(6, Math.round(Math.min(width, height) / 80))
  return findRegions(findRedCells(data, width, height, cellSize))
    .filter(({ cellCount }) => cellCount >= MIN_REGION_CELLS)
    .map((region) => toBox(region, cellSize, width, height))
    .filter((box) => isSealLike(box, width * height))
    .sort((one, other) => other.width * other.height - one.width * one.height)
    .slice(0, maxCount)
}

/** Makes one box of those that overlap. */
export function uniteBoxes(boxes: SealBox[]): SealBox[] {
  const united: SealBox[] = []
  for (const box of boxes) {
    let whole = box
    // A box that has grown may reach others.
    for (let at = 0; at >= 0; ) {
      at = united.findIndex((other) => areOverlapping(other, whole))
      const [other] = at >= 0 ? united.splice(at, 1) : []
      if (other) whole = boxAround(other, whole)
    }
    united.push(whole)
  }
  return united
}

function areOverlapping(one: SealBox, other: SealBox): boolean {
  const isBeside = one.x >= other.x + other.width || other.x >= one.x + one.width
  const isAbove = one.y >= other.y + other.height || other.y >= one.y + one.height
  return !isBeside && !isAbove
}

function boxAround(one: SealBox, other: SealBox): SealBox {
  const x = Math.min(one.x, other.x)
  const y = Math.min(one.y, other.y)
  const right = Math.max(one.x + one.width, other.x + other.width)
  const bottom = Math.max(one.y + one.height, other.y + other.height)
  return { x, y, width: right - x, height: bottom - y }
}

export function isSealRed(r: number, g: number, b: number): boolean {
  return r > 90 && r > 1.45 * g && r > 1.45 * b && r - Math.max(g, b) > 30
}

type Grid = { isRed: Uint8Array; columns: number; rows: number }

/** Regions are sought among square cells, of which any image has about as many. */
function findRedCells(data: Uint8Array | Uint8ClampedArray, width: number, height: number, cellSize: number): Grid {
  const columns = Math.ceil(width / cellSize)
  const rows = Math.ceil(height / cellSize)
  const isRed = new Uint8Array(columns * rows)
  for (let cell = 0; cell < isRed.length; cell++) {
    const left = (cell % columns) * cellSize
    const top = Math.floor(cell / columns) * cellSize
    const right = Math.min(width, left + cellSize)
    const bottom = Math.min(height, top + cellSize)
    let counted = 0
    let red = 0
    for (let y = top; y < bottom; y++) {
      for (let at = (y * width + left) * 4; at < (y * width + right) * 4; at += 4) {
        // The caller gives four bytes a pixel.
        if ((data[at + 3] as number) < MIN_ALPHA) continue
        counted += 1
        if (isSealRed(data[at] as number, data[at + 1] as number, data[at + 2] as number)) red += 1
      }
    }
    isRed[cell] = Number(counted > 0 && red / counted >= CELL_RED_RATIO)
  }
  return { isRed, columns, rows }
}

type Region = { cellCount: number; left: number; right: number; top: number; bottom: number }

/** Red cells that touch at a side, in the order in which a reader meets them. */
function findRegions({ isRed, columns, rows }: Grid): Region[] {
  const isOpen = isRed.slice()
  const regions: Region[] = []
  for (let first = 0; first < isOpen.length; first++) {
    if (!isOpen[first]) continue
    isOpen[first] = 0
    const region = { cellCount: 0, left: columns, right: 0, top: rows, bottom: 0 }
    const stack = [first]
    for (let cell = stack.pop(); cell !== undefined; cell = stack.pop()) {
      const column = cell % columns
      const row = Math.floor(cell / columns)
      region.cellCount += 1
      region.left = Math.min(region.left, column)
      region.right = Math.max(region.right, column)
      region.top = Math.min(region.top, row)
      region.bottom = Math.max(region.bottom, row)
      const neighbours = [
        column + 1 < columns && cell + 1,
        column > 0 && cell - 1,
        cell + columns,
        cell - columns,
      ].filter((next) => next !== false)
      for (const next of neighbours) {
        if (!isOpen[next]) continue
        isOpen[next] = 0
        stack.push(next)
      }
    }
    regions.push(region)
  }
  return regions
}

/** One cell larger on every side. */
function toBox({ left, right, top, bottom }: Region, cellSize: number, width: number, height: number): SealBox {
  const x = Math.max(0, (left - 1) * cellSize)
  const y = Math.max(0, (top - 1) * cellSize)
  return {
    x,
    y,
    width: Math.min(width - x, (right - left + 3) * cellSize),
    height: Math.min(height - y, (bottom - top + 3) * cellSize),
  }
}

function isSealLike({ width, height }: SealBox, imageArea: number): boolean {
  const aspect = width / height
  return width * height >= MIN_AREA_RATIO * imageArea && aspect >= 1 / MAX_ASPECT && aspect <= MAX_ASPECT
}
