import { useCallback, useLayoutEffect, useRef, useState, type ReactNode } from 'react';
import { useOnLayout } from '@/design/controls/layout-event';
import { PanelEdge } from '@/design/controls/resize-handle';
import { useOverlay } from '@/design/overlay';
import { rightPanelWidths } from '@/design/values/chat-layout';
import { mustFloat, readPanelWidth, rememberPanelWidth } from './panel-width';
import styles from './panel.module.css';

interface Props {
  /** Comes in from the edge; otherwise it stands there at once. */
  slidesIn: boolean;
  label: string;
  onGone: () => void;
  /** Asked to close while it lies over the chat. */
  onEscape?: () => void;
  children: ReactNode;
}

let lastWidth: number | null = null;

/** The box beside the chat, as wide as the user has drawn it. Where there is no room beside, it lies over the chat. */
export function PanelFrame({ slidesIn, label, onGone, onEscape, children }: Props) {
  const box = useRef<HTMLElement>(null);
  const area = useRef<HTMLElement>(null);
  // While it still stands there: once it is gone the focus looks for a place by itself.
  useLayoutEffect(() => onGone, [onGone]);
  const [width, setWidth] = useState(() => lastWidth ?? rightPanelWidths(window.innerWidth).first);
  const [floats, setFloats] = useState(false);
  useLayoutEffect(() => {
    area.current = box.current?.parentElement ?? null;
    setFloats(mustFloat(area.current?.offsetWidth ?? 0, window.innerWidth));
    if (lastWidth !== null) return;
    void readPanelWidth().then((known) => {
      if (known === null) return;
      lastWidth = known;
      setWidth(known);
    });
  }, []);
  useOnLayout(area, (event) => setFloats(mustFloat(event.nativeEvent.layout.width, window.innerWidth)));
  useOverlay({ open: floats && onEscape !== undefined, kind: 'panel', onEscape });
  const keepWidth = useCallback((next: number) => {
    lastWidth = next;
    setWidth(next);
    rememberPanelWidth(next);
  }, []);
  return (
    <aside
      ref={box}
      className={styles.frame}
      style={{ width }}
      data-floats={floats || undefined}
      aria-label={label}
    >
      <PanelEdge width={width} limits={() => rightPanelWidths(window.innerWidth)} onSettled={keepWidth} />
      <div className={styles.card} data-slides={slidesIn || undefined}>
        {children}
      </div>
    </aside>
  );
}
