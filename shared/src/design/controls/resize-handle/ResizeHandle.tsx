import { useEffect, useRef, type KeyboardEvent, type PointerEvent } from 'react';
import { classes } from '../style';
import styles from './resize-handle.module.css';

const KEY_STEP = 20;

export interface ResizeHandleProps {
  label: string;
  /** The edge of the parent at which the handle is placed. */
  edge: 'left' | 'right';
  width: number;
  /** Called for every change, as the limits may depend on the window size. */
  limits: () => { min: number; max: number };
  /** Called continuously while dragging. */
  onMove: (width: number, handle: HTMLElement) => void;
  /** Called at the end of a drag that changed the width, and for each arrow key. */
  onSettled?: (width: number) => void;
  /** Shows a visible grip. */
  hasGrip?: boolean;
  className?: string | undefined;
}

/** A handle to resize a column, by dragging or with the arrow keys. */
export function ResizeHandle(props: ResizeHandleProps) {
  const { label, edge, width, limits, onMove, onSettled, hasGrip, className } = props;
  const endDrag = useRef<(() => void) | null>(null);
  useEffect(() => () => endDrag.current?.(), []);
  const outwards = edge === 'right' ? 1 : -1;
  const clampWidth = (target: number): number => {
    const { min, max } = limits();
    return Math.round(Math.max(min, Math.min(max, target)));
  };
  /** The actual width, which may be smaller than `width` in a narrow window. */
  const measureWidth = (handle: HTMLElement): number => handle.parentElement?.offsetWidth || width;

  const startDrag = (event: PointerEvent<HTMLDivElement>) => {
    if (event.button !== 0 || endDrag.current) return;
    event.preventDefault();
    event.stopPropagation();
    const { pointerId, clientX: from, currentTarget: handle } = event;
    const startWidth = measureWidth(handle);
    let currentWidth = startWidth;
    try {
      handle.setPointerCapture(pointerId);
    } catch {
      // Optional: the window receives the events anyway.
    }
    const { style } = document.body;
    const previousStyle = { cursor: style.cursor, userSelect: style.userSelect };
    Object.assign(style, { cursor: 'col-resize', userSelect: 'none' });
    const listeners = new AbortController();
    endDrag.current = () => {
      endDrag.current = null;
      listeners.abort();
      Object.assign(style, previousStyle);
      if (currentWidth !== startWidth) onSettled?.(currentWidth);
    };
    const listen = (type: 'pointermove' | 'pointerup' | 'pointercancel', run: (clientX: number) => void) =>
      window.addEventListener(type, (moved) => moved.pointerId === pointerId && run(moved.clientX), {
        signal: listeners.signal,
      });
    listen('pointermove', (clientX) => {
      currentWidth = clampWidth(startWidth + outwards * (clientX - from));
      onMove(currentWidth, handle);
    });
    listen('pointerup', () => endDrag.current?.());
    listen('pointercancel', () => endDrag.current?.());
  };

  const moveByKey = (event: KeyboardEvent<HTMLDivElement>) => {
    const direction = { ArrowLeft: -1, ArrowRight: 1 }[event.key];
    if (!direction) return;
    event.preventDefault();
    const next = clampWidth(measureWidth(event.currentTarget) + direction * outwards * KEY_STEP);
    onMove(next, event.currentTarget);
    onSettled?.(next);
  };
  const { min, max } = limits();
  return (
    // A focusable separator is an interactive control; the lint rule only knows the static kind.
    <div
      role="separator"
      aria-orientation="vertical"
      aria-label={label}
      aria-valuenow={Math.round(width)}
      aria-valuemin={Math.round(min)}
      aria-valuemax={Math.round(max)}
      // oxlint-disable-next-line jsx-a11y/no-noninteractive-tabindex
      tabIndex={0}
      data-sw-ring="none"
      data-edge={edge}
      data-grip={hasGrip || undefined}
      className={classes(styles['handle'], className)}
      onPointerDown={startDrag}
      onKeyDown={moveByKey}
      onContextMenu={(event) => {
        event.preventDefault();
        event.stopPropagation();
      }}
    />
  );
}
