import { useEffect, useRef, type KeyboardEvent, type PointerEvent, type RefObject } from 'react';
import { rightPanelWidths } from '@/design/values/chat-layout';
import { clampPanelWidth } from './panel-width';
import styles from './panel.module.css';

const KEY_STEP = 24;

interface Props {
  panel: RefObject<HTMLElement | null>;
  /** Called once, when the width is settled. */
  onWidth(width: number): void;
}

/** The panel's left edge. While it is dragged only the panel's own box changes; nothing is drawn anew. */
export function ResizeHandle({ panel, onWidth }: Props) {
  const end = useRef<(() => void) | null>(null);
  useEffect(() => () => end.current?.(), []);

  const begin = (event: PointerEvent<HTMLDivElement>) => {
    const box = panel.current;
    if (!box || event.button !== 0 || end.current) return;
    event.preventDefault();
    event.stopPropagation();
    const { pointerId, clientX: from, currentTarget: handle } = event;
    const before = box.offsetWidth;
    let width = before;
    try {
      handle.setPointerCapture(pointerId);
    } catch {
      // The window hears the pointer as well.
    }
    const { style } = document.body;
    const own = { cursor: style.cursor, userSelect: style.userSelect };
    Object.assign(style, { cursor: 'col-resize', userSelect: 'none' });
    const move = (moved: globalThis.PointerEvent) => {
      if (moved.pointerId !== pointerId) return;
      width = clampPanelWidth(window.innerWidth, before - (moved.clientX - from));
      box.style.width = `${width}px`;
    };
    const stop = (ended?: globalThis.PointerEvent) => {
      if (ended && ended.pointerId !== pointerId) return;
      end.current = null;
      Object.assign(style, own);
      window.removeEventListener('pointermove', move);
      window.removeEventListener('pointerup', stop);
      window.removeEventListener('pointercancel', stop);
      if (width !== before) onWidth(width);
    };
    end.current = stop;
    window.addEventListener('pointermove', move);
    window.addEventListener('pointerup', stop);
    window.addEventListener('pointercancel', stop);
  };
  const step = (event: KeyboardEvent) => {
    const direction = { ArrowLeft: 1, ArrowRight: -1 }[event.key];
    if (!direction || !panel.current) return;
    event.preventDefault();
    onWidth(clampPanelWidth(window.innerWidth, panel.current.offsetWidth + direction * KEY_STEP));
  };
  const { min, max } = rightPanelWidths(window.innerWidth);
  return (
    // A separator that can be moved takes the focus.
    // oxlint-disable-next-line jsx-a11y/no-noninteractive-element-interactions
    <div
      role="separator"
      // oxlint-disable-next-line jsx-a11y/no-noninteractive-tabindex
      tabIndex={0}
      aria-orientation="vertical"
      aria-label="调整面板宽度"
      aria-valuemin={Math.round(min)}
      aria-valuemax={Math.round(max)}
      aria-valuenow={panel.current?.offsetWidth ?? Math.round(min)}
      className={styles.handle}
      onPointerDown={begin}
      onContextMenu={(event) => {
        event.preventDefault();
        event.stopPropagation();
      }}
      onKeyDown={step}
    />
  );
}
