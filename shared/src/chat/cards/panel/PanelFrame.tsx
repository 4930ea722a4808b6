import { useCallback, useLayoutEffect, useRef, useState, type ReactNode } from 'react';
import { useOnLayout } from '@/design/controls/layout-event';
import { PanelEdge } from '@/design/controls/resize-handle';
import { useOverlay } from '@/design/overlay';
import { rightPanelWidths } from '@/design/values/chat-layout';
import { mustFloat, readPanelWidth, savePanelWidth } from './panel-width';
import styles from './panel.module.css';

interface Props {
  /** Slides in from the edge; otherwise appears at once. */
  slidesIn: boolean;
  label: string;
  /** Moves the focus back to where it was before the panel opened; called when the panel is removed. */
  restoreFocus: () => void;
  /** Closes the panel by Escape; only while it covers the chat. */
  onEscape?: () => void;
  children: ReactNode;
}

let lastWidth: number | null = null;

/** Resizable box beside the chat. If the window is too narrow, it covers the chat. */
export function PanelFrame({ slidesIn, label, restoreFocus, onEscape, children }: Props) {
  const box = useRef<HTMLElement>(null);
  const area = useRef<HTMLElement>(null);
  // A layout effect ends while the panel, and the focus in it, are still in the page.
  useLayoutEffect(() => restoreFocus, [restoreFocus]);
  const [width, setWidth] = useState(() => lastWidth ?? rightPanelWidths(window.innerWidth).first);
  const [isFloating, setFloating] = useState(false);
  useLayoutEffect(() => {
    area.current = box.current?.parentElement ?? null;
    setFloating(mustFloat(area.current?.offsetWidth ?? 0, window.innerWidth));
    if (lastWidth !== null) return;
    void readPanelWidth().then((storedWidth) => {
      if (storedWidth === null) return;
      lastWidth = storedWidth;
      setWidth(storedWidth);
    });
  }, []);
  useOnLayout(area, (event) => setFloating(mustFloat(event.nativeEvent.layout.width, window.innerWidth)));
  useOverlay({ open: isFloating && onEscape !== undefined, kind: 'panel', onEscape });
  const saveWidth = useCallback((next: number) => {
    lastWidth = next;
    setWidth(next);
    savePanelWidth(next);
  }, []);
  return (
    <aside
      ref={box}
      className={styles.frame}
      style={{ width }}
      data-floats={isFloating || undefined}
      aria-label={label}
    >
      <PanelEdge width={width} limits={() => rightPanelWidths(window.innerWidth)} onSettled={saveWidth} />
      <div className={styles.card} data-slides={slidesIn || undefined}>
        {children}
      </div>
    </aside>
  );
}
