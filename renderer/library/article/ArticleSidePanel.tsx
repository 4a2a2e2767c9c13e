// The reader's working area beside the text: it stands there as a column or floats above the page.

import { AppWindow, Maximize2, Minimize2, PanelRight, PictureInPicture2, X } from 'lucide-react'
import { type CSSProperties, type ReactNode, useRef } from 'react'
import type { Article } from '../../../shared/library/laws'
import { IconButton } from '../../ui/Button'
import { classNames } from '../../ui/classNames'
import { useLayer } from '../../ui/layers'
import { SidePanel } from '../../ui/Panes'
import type { PanelPlace } from './panelPlace'
import { SIDE_PANEL_LABELS, type SidePanelTab } from './readerPanel'
import styles from './ArticleSidePanel.module.css'

type ArticleSidePanelProps = {
  tab: SidePanelTab
  article: Article
  /** Of what the tab is about: a note may be composed on another article. */
  displayNumber: string
  place: PanelPlace
  /** Of the column, in pixels. */
  width: number
  onClose: () => void
  /** More for the head: how the notes are sorted. */
  tools?: ReactNode
  children: ReactNode
}

export function ArticleSidePanel({
  tab,
  article,
  displayNumber,
  place,
  width,
  onClose,
  tools,
  children,
}: ArticleSidePanelProps) {
  const box = useRef<HTMLElement>(null)
  useLayer('panel', box, onClose)
  const { isFloating, isMaximized } = place

  function moveOut() {
    const route = tab === 'notes' ? `/article/${article.id}/notes` : `/article/${article.id}?panel=${tab}`
    onClose()
    void kestrane.openReferenceWindow(route)
  }
  const actions = (
    <>
      {tools}
      {tab !== 'reference' && (
        <IconButton
          icon={<AppWindow />}
          isSmall
          label="转为独立窗口"
          aria-label="在独立窗口打开当前面板"
          onClick={moveOut}
        />
      )}
      <IconButton
        icon={isFloating ? <PanelRight /> : <PictureInPicture2 />}
        isSmall
        label={isFloating ? '停靠到右侧' : '改为浮动窗口'}
        onClick={place.toggleFloating}
      />
      {isFloating && (
        <IconButton
          icon={isMaximized ? <Minimize2 /> : <Maximize2 />}
          isSmall
          label={isMaximized ? '还原大小' : '最大化'}
          aria-label={isMaximized ? '还原面板大小' : '最大化面板'}
          onClick={place.toggleMaximized}
        />
      )}
      <IconButton icon={<X />} isSmall label="关闭（Esc）" aria-label="关闭面板" onClick={onClose} />
    </>
  )
  return (
    <SidePanel
      ref={box}
      title={SIDE_PANEL_LABELS[tab]}
      label="法条工作面板"
      context={`${displayNumber}\u3000${article.lawTitle}`}
      actions={actions}
      width={isFloating ? undefined : width}
      className={classNames(
        isFloating && styles.floating,
        isFloating && !place.rect && styles.centred,
        isMaximized && styles.maximized,
      )}
      style={isFloating && !isMaximized ? placeStyle(place) : undefined}
      onHeadPress={(event) => place.startDrag(event, 'move')}
    >
      {children}
      {isFloating && !isMaximized && (
        <div
          className={styles.handle}
          title="拖动调整大小"
          onPointerDown={(event) => place.startDrag(event, 'resize')}
        />
      )}
    </SidePanel>
  )
}

function placeStyle({ rect }: PanelPlace): CSSProperties | undefined {
  return rect ? { left: rect.x, top: rect.y, width: rect.width, height: rect.height } : undefined
}
