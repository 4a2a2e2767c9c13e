// Lets the user black out parts of an image before it leaves the machine. What is sent is a new image, so that nothing of
// the covered parts is in it.

import { type MouseEvent, type PointerEvent, useEffect, useEffectEvent, useLayoutEffect, useRef, useState } from 'react'
import type { ImageRedactionRequest } from '../../shared/privacy/egress'
import { toneClass } from '../ui/arrangement'
import { Button } from '../ui/Button'
import { LoadingScreen } from '../ui/LoadingScreen'
import { Modal } from '../ui/Modal'
import { shortcutLabel } from '../ui/platform'
import {
  type Box,
  bandAt,
  drawMaskedImage,
  isInside,
  isLargeEnough,
  isSealCovered,
  type Point,
  spanBox,
} from './parts/maskedImage'
import { type ShownImage, useShownImage } from './parts/useShownImage'
import { usePrivacyQuestion } from './usePrivacyQuestion'
import styles from './ImageMaskDialog.module.css'

/** An image is never enlarged. */
const MASK_DISPLAY_WIDTH = 620
const JPEG_QUALITY = 0.92

/** Mounted once a window. */
export function ImageMaskDialog() {
  const { question, close } = usePrivacyQuestion('onImagePreview')
  if (!question) return null
  function answer(redacted: string | null) {
    if (question) void kestrane.respondImagePreview(question.id, redacted)
    close()
  }
  return <ImageReview key={question.id} request={question} onAnswer={answer} />
}

type ImageReviewProps = { request: ImageRedactionRequest; onAnswer: (redacted: string | null) => void }

function ImageReview({ request, onAnswer }: ImageReviewProps) {
  const shown = useShownImage(request.dataUrl)
  const [boxes, setBoxes] = useState<Box[]>([])
  const openSeals = shown?.seals.filter((seal) => !isSealCovered(seal, boxes)) ?? []
  const undo = () => setBoxes((old) => old.slice(0, -1))
  useUndoKey(undo)

  function send({ detail }: MouseEvent) {
    // The second click of a double click was meant for the image before.
    if (shown && detail < 2) onAnswer(encodeMasked(shown, boxes))
  }
  return (
    <Modal
      title="发送前遮盖图片"
      width={700}
      onClose={() => onAnswer(null)}
      footer={
        <>
          <div className={styles.tools}>
            <Button variant="quiet" isSmall disabled={boxes.length === 0} onClick={undo}>
              撤销一处
            </Button>
            <Button variant="quiet" isSmall disabled={boxes.length === 0} onClick={() => setBoxes([])}>
              全部清除
            </Button>
            {openSeals.length > 0 && (
              <Button isSmall onClick={() => setBoxes([...boxes, ...openSeals])}>
                遮盖 {openSeals.length} 处印章
              </Button>
            )}
            <span role="status">{boxes.length > 0 ? `已遮盖 ${boxes.length} 处` : '尚未遮盖'}</span>
          </div>
          <Button onClick={() => onAnswer(null)}>取消发送</Button>
          <Button variant={boxes.length > 0 ? 'primary' : 'secondary'} disabled={!shown} onClick={send}>
            {boxes.length > 0 ? `遮盖 ${boxes.length} 处后发送` : '不遮盖，直接发送'}
          </Button>
        </>
      }
    >
      <p>
        即将发往 <strong>{request.host}</strong>。<strong className={toneClass('warning')}>图片无法在本机脱敏</strong>
        ——文字脱敏对图片不起作用，整张图会原样到达模型服务商。<strong>在图上拖出方框即可涂黑</strong>
        ，双击涂掉一整行，点已涂的块可撤掉它（{shortcutLabel('Z')} 撤销）； 涂掉的部分不会随图发出。
      </p>
      {shown ? (
        <MaskCanvas shown={shown} boxes={boxes} seals={openSeals} onChange={setBoxes} />
      ) : (
        <LoadingScreen label="正在载入图片…" />
      )}
    </Modal>
  )
}

function encodeMasked({ image, width, height }: ShownImage, boxes: Box[]): string {
  const canvas = document.createElement('canvas')
  Object.assign(canvas, { width, height })
  drawMaskedImage(canvas, image, { boxes })
  return canvas.toDataURL('image/jpeg', JPEG_QUALITY)
}

/** Also while a button has the focus. The dialog holds no text field with an undo of its own. */
function useUndoKey(undo: () => void) {
  const handle = useEffectEvent((event: KeyboardEvent) => {
    if (!(event.metaKey || event.ctrlKey) || event.key.toLowerCase() !== 'z') return
    event.preventDefault()
    undo()
  })
  useEffect(() => {
    const listener = (event: KeyboardEvent) => handle(event)
    window.addEventListener('keydown', listener)
    return () => window.removeEventListener('keydown', listener)
  }, [])
}

type MaskCanvasProps = { shown: ShownImage; boxes: Box[]; seals: Box[]; onChange: (boxes: Box[]) => void }

function MaskCanvas({ shown, boxes, seals, onChange }: MaskCanvasProps) {
  const { image, width, height } = shown
  const canvas = useRef<HTMLCanvasElement>(null)
  const [drag, setDrag] = useState<{ start: Point; end: Point } | null>(null)
  const drawn = drag && spanBox(drag.start, drag.end)
  useLayoutEffect(() => {
    if (canvas.current) drawMaskedImage(canvas.current, image, { boxes, drawn, seals })
  })

  function toImage({ currentTarget, clientX, clientY }: MouseEvent<HTMLCanvasElement>): Point {
    const place = currentTarget.getBoundingClientRect()
    return {
      x: ((clientX - place.left) / place.width) * width,
      y: ((clientY - place.top) / place.height) * height,
    }
  }
  function press(event: PointerEvent<HTMLCanvasElement>) {
    if (event.button !== 0) return
    const point = toImage(event)
    const pressed = boxes.findIndex((box) => isInside(point, box))
    if (pressed >= 0) {
      onChange(boxes.toSpliced(pressed, 1))
      return
    }
    event.currentTarget.setPointerCapture(event.pointerId)
    setDrag({ start: point, end: point })
  }
  function release() {
    if (drawn && isLargeEnough(drawn)) onChange([...boxes, drawn])
    setDrag(null)
  }
  return (
    <div className={styles.desk}>
      <canvas
        ref={canvas}
        width={width}
        height={height}
        aria-label="拖拽涂黑敏感区域"
        style={{ width: Math.min(width, MASK_DISPLAY_WIDTH) }}
        onPointerDown={press}
        onPointerMove={(event) => drag && setDrag({ ...drag, end: toImage(event) })}
        // Comes after each release, and when the pointer is taken away.
        onLostPointerCapture={release}
        onDoubleClick={(event) => onChange([...boxes, bandAt(toImage(event), shown)])}
      />
    </div>
  )
}
