import { useEffect, useRef, useState, type RefObject } from 'react';
import { Button } from '@/design/controls/button';
import { OverlayPortal, useOverlay } from '@/design/overlay';
import { useLatest } from '@/platform/use-latest';
import { captureSelection } from '../quotes/anchor';
import type { EditAnchor } from '../quotes/quote';
import styles from './panel.module.css';

/** Scrolling hides the bar only after this time: the page may still be moving from the selection itself. */
const SETTLE_MS = 400;
/** After a change of the window's size, the page takes this long to arrange the text and to scroll. */
const RESIZE_MS = 200;
const HEIGHT = 44;
const EDGE = 8;
const LAYER = 130;

interface Selected {
  anchor: EditAnchor;
  left: number;
  top: number;
  shownAt: number;
}
function readSelection(article: HTMLElement): Selected | null {
  const selection = getSelection();
  const anchor = captureSelection(article, selection);
  const box = anchor && selection?.getRangeAt(0).getBoundingClientRect();
  if (!anchor || !box || !(box.width || box.height)) return null;
  const left = Math.round(box.left + box.width / 2);
  return { anchor, left, top: Math.max(EDGE, Math.round(box.top - HEIGHT)), shownAt: performance.now() };
}

interface SelectionBarProps {
  article: HTMLElement;
  isHighlighted: (anchor: EditAnchor) => boolean;
  onQuote: (anchor: EditAnchor) => void;
  onHighlight: (anchor: EditAnchor) => void;
  onUnhighlight: (anchor: EditAnchor) => void;
}

/** The actions for the selected text of the page. */
export function SelectionBar({
  article,
  isHighlighted,
  onQuote,
  onHighlight,
  onUnhighlight,
}: SelectionBarProps) {
  const [selected, setSelected] = useState<Selected | null>(null);
  const bar = useRef<HTMLDivElement>(null);
  useSelectionChange(bar, () => setSelected(readSelection(article)));
  useEffect(() => {
    if (!selected) return;
    const hide = () => {
      if (performance.now() - selected.shownAt > SETTLE_MS) setSelected(null);
    };
    window.addEventListener('scroll', hide, { capture: true, passive: true });
    return () => window.removeEventListener('scroll', hide, { capture: true });
  }, [selected]);
  useOverlay({ open: selected !== null, kind: 'list', onEscape: () => setSelected(null) });
  if (!selected) return null;

  const { anchor, left, top } = selected;
  const handlePress = (action: (anchor: EditAnchor) => void) => () => {
    setSelected(null);
    getSelection()?.removeAllRanges();
    action(anchor);
  };
  const marked = isHighlighted(anchor);
  return (
    <OverlayPortal layer={LAYER}>
      <div
        ref={bar}
        role="toolbar"
        aria-label="引用选中内容"
        tabIndex={-1}
        className={styles.selectionBar}
        style={{ left: `clamp(110px, ${left}px, calc(100vw - 110px))`, top }}
        // Keeps the selection.
        onMouseDown={(event) => event.preventDefault()}
      >
        <Button tone="quiet" size="small" onClick={handlePress(onQuote)}>
          引用到对话
        </Button>
        <Button tone="quiet" size="small" onClick={handlePress(marked ? onUnhighlight : onHighlight)}>
          {marked ? '取消高亮' : '仅高亮'}
        </Button>
      </div>
    </OverlayPortal>
  );
}

/**
 * Calls `onChange` when the selected text or its position may have changed: at the start, after a press or a key outside
 * the bar, and after a change of the window's size.
 */
function useSelectionChange(bar: RefObject<HTMLElement | null>, onChange: () => void): void {
  const latest = useLatest(onChange);
  useEffect(() => {
    let timer: ReturnType<typeof setTimeout>;
    const callAfter = (pause: number) => {
      clearTimeout(timer);
      timer = setTimeout(() => latest.current(), pause);
    };
    const handleEvent = (event: Event) => {
      const isEscape = event instanceof KeyboardEvent && event.key === 'Escape';
      if (isEscape || bar.current?.contains(event.target as Node)) return;
      // The selection is only updated after the event.
      callAfter(0);
    };
    const handleResize = () => callAfter(RESIZE_MS);
    // Text may have been selected before this code was loaded. If the pointer is still down, `pointerup` follows.
    if (!document.querySelector(':active')) callAfter(0);
    document.addEventListener('pointerup', handleEvent);
    document.addEventListener('keyup', handleEvent);
    window.addEventListener('resize', handleResize);
    return () => {
      clearTimeout(timer);
      document.removeEventListener('pointerup', handleEvent);
      document.removeEventListener('keyup', handleEvent);
      window.removeEventListener('resize', handleResize);
    };
  }, [bar, latest]);
}
