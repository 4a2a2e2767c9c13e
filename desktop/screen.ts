// The displays: those of the machine when it has a screen, else those that the stand-in is set to.

import { EventEmitter } from 'node:events'
import { type Members, newEvent } from './electronTypes'
import { isReady, requireReady } from './readiness'
import { type DisplaySetting, system, systemChanges } from './system'

class Screen extends EventEmitter {
  getAllDisplays(): Electron.Display[] {
    requireReady('The screen module cannot be used')
    return system.displays.map(describe)
  }

  getPrimaryDisplay(): Electron.Display {
    return this.getAllDisplays()[0] as Electron.Display
  }

  getDisplayNearestPoint(point: Electron.Point): Electron.Display {
    return leastBy(this.getAllDisplays(), ({ bounds }) => distance(bounds, point))
  }

  /** The one that holds most of the rectangle; the nearest one when none holds any. */
  getDisplayMatching(rectangle: Electron.Rectangle): Electron.Display {
    const best = leastBy(this.getAllDisplays(), ({ bounds }) => -sharedArea(bounds, rectangle))
    return sharedArea(best.bounds, rectangle) > 0 ? best : this.getDisplayNearestPoint(rectangle)
  }
}

export const screen = new Screen() satisfies Members<
  Electron.Screen,
  'getAllDisplays' | 'getPrimaryDisplay' | 'getDisplayNearestPoint' | 'getDisplayMatching'
>

systemChanges.on('displays', () => {
  if (!isReady()) return
  screen.emit('display-metrics-changed', newEvent(), screen.getPrimaryDisplay(), ['bounds', 'workArea'])
})

function describe({ id, bounds, workArea = bounds, scaleFactor = 1 }: DisplaySetting, index: number): Electron.Display {
  return {
    id: id ?? index + 1,
    bounds,
    workArea,
    scaleFactor,
    size: { width: bounds.width, height: bounds.height },
    workAreaSize: { width: workArea.width, height: workArea.height },
    nativeOrigin: { x: bounds.x, y: bounds.y },
    ...USUAL_TRAITS,
  }
}

const USUAL_TRAITS = {
  accelerometerSupport: 'unknown',
  colorDepth: 24,
  colorSpace: '',
  depthPerComponent: 8,
  detected: true,
  displayFrequency: 60,
  internal: false,
  label: '',
  maximumCursorSize: { width: 0, height: 0 },
  monochrome: false,
  rotation: 0,
  touchSupport: 'unknown',
} as const

function leastBy<Item>(items: Item[], measure: (item: Item) => number): Item {
  return items.reduce((best, item) => (measure(item) < measure(best) ? item : best))
}

function distance({ x, y, width, height }: Electron.Rectangle, point: Electron.Point): number {
  const across = Math.max(x - point.x, 0, point.x - (x + width - 1))
  const down = Math.max(y - point.y, 0, point.y - (y + height - 1))
  return Math.hypot(across, down)
}

function sharedArea(one: Electron.Rectangle, other: Electron.Rectangle): number {
  const width = Math.min(one.x + one.width, other.x + other.width) - Math.max(one.x, other.x)
  const height = Math.min(one.y + one.height, other.y + other.height) - Math.max(one.y, other.y)
  return Math.max(width, 0) * Math.max(height, 0)
}
