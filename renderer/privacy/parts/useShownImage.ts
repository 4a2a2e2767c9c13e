import { useEffect, useState } from 'react'
import { detectSealBoxes, type SealBox, uniteBoxes } from '../../../shared/privacy/sealDetect'

export type ShownImage = { image: HTMLImageElement; width: number; height: number; seals: SealBox[] }

/** The decoded image with the seals that it may hold. Null until it is here, and for good when it can't be decoded. */
export function useShownImage(dataUrl: string): ShownImage | null {
  const [shown, setShown] = useState<ShownImage | null>(null)
  useEffect(() => {
    const image = new Image()
    image.onload = () => {
      const { naturalWidth: width, naturalHeight: height } = image
      setShown({ image, width, height, seals: findSeals(image) })
    }
    image.src = dataUrl
    return () => {
      image.onload = null
    }
  }, [dataUrl])
  return shown
}

/** Only a proposal: without the pixels there is none. */
function findSeals(image: HTMLImageElement): SealBox[] {
  const { naturalWidth: width, naturalHeight: height } = image
  try {
    const canvas = document.createElement('canvas')
    Object.assign(canvas, { width, height })
    const context = canvas.getContext('2d', { willReadFrequently: true })
    if (!context) return []
    context.drawImage(image, 0, 0)
    // Of two seals the largest pieces alone would leave half of each name readable.
    const { data } = context.getImageData(0, 0, width, height)
    return uniteBoxes(detectSealBoxes(data, width, height, Number.POSITIVE_INFINITY))
  } catch {
    return []
  }
}
