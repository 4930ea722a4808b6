import { useEffect, useRef, type KeyboardEvent, type PointerEvent } from 'react';
import { classes } from '../style';
import styles from './resize-handle.module.css';

const KEY_STEP = 20;

export interface ResizeHandleProps {
  label: string;
  /** The edge of its parent at which it stands. */
  edge: 'left' | 'right';
  width: number;
  /** Asked anew each time: they may follow the window. */
  limits: () => { min: number; max: number };
  /** Told at every step of the way. */
  onMove: (width: number, handle: HTMLElement) => void;
  /** Told once, when another width is settled. */
  onSettled?: (width: number) => void;
  /** A mark that can be seen, for the edge of a panel. */
  hasGrip?: boolean;
  className?: string | undefined;
}

/** The edge by which a column is made wider: dragged by the pointer, moved by the arrow keys. */
export function ResizeHandle(props: ResizeHandleProps) {
  const { label, edge, width, limits, onMove, onSettled, hasGrip, className } = props;
  const endDrag = useRef<(() => void) | null>(null);
  useEffect(() => () => endDrag.current?.(), []);
  const outwards = edge === 'right' ? 1 : -1;
  const limit = (wanted: number): number => {
    const { min, max } = limits();
    return Math.round(Math.max(min, Math.min(max, wanted)));
  };
  /** A narrow window may draw the column narrower than it was set to. */
  const drawn = (handle: HTMLElement): number => handle.parentElement?.offsetWidth || width;

  const startDrag = (event: PointerEvent<HTMLDivElement>) => {
    if (event.button !== 0 || endDrag.current) return;
    event.preventDefault();
    event.stopPropagation();
    const { pointerId, clientX: from, currentTarget: handle } = event;
    const before = drawn(handle);
    let now = before;
    try {
      handle.setPointerCapture(pointerId);
    } catch {
      // Without the capture the window still hears every move.
    }
    const { style } = document.body;
    const own = { cursor: style.cursor, userSelect: style.userSelect };
    Object.assign(style, { cursor: 'col-resize', userSelect: 'none' });
    const listening = new AbortController();
    endDrag.current = () => {
      endDrag.current = null;
      listening.abort();
      Object.assign(style, own);
      if (now !== before) onSettled?.(now);
    };
    const follow = (type: 'pointermove' | 'pointerup' | 'pointercancel', run: (clientX: number) => void) =>
      window.addEventListener(type, (moved) => moved.pointerId === pointerId && run(moved.clientX), {
        signal: listening.signal,
      });
    follow('pointermove', (clientX) => {
      now = limit(before + outwards * (clientX - from));
      onMove(now, handle);
    });
    follow('pointerup', () => endDrag.current?.());
    follow('pointercancel', () => endDrag.current?.());
  };

  const moveByKey = (event: KeyboardEvent<HTMLDivElement>) => {
    const direction = { ArrowLeft: -1, ArrowRight: 1 }[event.key];
    if (!direction) return;
    event.preventDefault();
    const next = limit(drawn(event.currentTarget) + direction * outwards * KEY_STEP);
    onMove(next, event.currentTarget);
    onSettled?.(next);
  };
  const { min, max } = limits();
  return (
    // A separator that can be moved is a control; the rule knows only the kind that cannot.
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
