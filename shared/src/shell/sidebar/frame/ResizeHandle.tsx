import { useEffect, useRef, type KeyboardEvent, type PointerEvent as ReactPointerEvent } from 'react';
import { useSidebar, useSidebarStore } from '../sidebar-store';
import styles from './frame.module.css';
import { limitSidebarWidth, MAX_SIDEBAR_WIDTH, MIN_SIDEBAR_WIDTH } from './sidebar-sizes';

const KEY_STEP = 20;

/** The docked panel's right edge: dragged by mouse, moved by the arrow keys. */
export function ResizeHandle() {
  const store = useSidebarStore();
  const width = useSidebar((state) => state.width);
  const endDrag = useRef<(() => void) | null>(null);
  useEffect(() => () => endDrag.current?.(), []);

  const startDrag = (event: ReactPointerEvent<HTMLDivElement>) => {
    event.preventDefault();
    event.stopPropagation();
    if (endDrag.current) return;
    const { pointerId, clientX: startX, currentTarget: handle } = event;
    // A narrow window may draw the panel narrower than it was set to.
    const startWidth = handle.parentElement?.offsetWidth || store.getState().width;
    try {
      handle.setPointerCapture(pointerId);
    } catch {
      // Without the capture the window still hears every move.
    }
    const listening = new AbortController();
    const { signal } = listening;
    const { style } = document.body;
    Object.assign(style, { userSelect: 'none', cursor: 'col-resize' });
    endDrag.current = () => {
      listening.abort();
      Object.assign(style, { userSelect: '', cursor: '' });
      endDrag.current = null;
    };
    const onlyThis = (run: (move: PointerEvent) => void) => (move: PointerEvent) => {
      if (move.pointerId === pointerId) run(move);
    };
    const end = onlyThis(() => endDrag.current?.());
    const move = onlyThis(({ clientX }) =>
      store.setState({ width: limitSidebarWidth(startWidth + clientX - startX) }),
    );
    window.addEventListener('pointermove', move, { signal });
    window.addEventListener('pointerup', end, { signal });
    window.addEventListener('pointercancel', end, { signal });
  };

  const moveByKey = (event: KeyboardEvent) => {
    const step = { ArrowLeft: -KEY_STEP, ArrowRight: KEY_STEP }[event.key];
    if (!step) return;
    event.preventDefault();
    store.setState({ width: limitSidebarWidth(width + step) });
  };
  return (
    // A separator that can be moved is a control; the rule knows only the kind that cannot.
    // oxlint-disable-next-line jsx-a11y/no-noninteractive-element-interactions
    <div
      role="separator"
      aria-orientation="vertical"
      aria-label="调整侧边栏宽度"
      aria-valuenow={width}
      aria-valuemin={MIN_SIDEBAR_WIDTH}
      aria-valuemax={MAX_SIDEBAR_WIDTH}
      // oxlint-disable-next-line jsx-a11y/no-noninteractive-tabindex
      tabIndex={0}
      data-sw-ring="none"
      className={styles.handle}
      onPointerDown={startDrag}
      onKeyDown={moveByKey}
      onContextMenu={(event) => {
        event.preventDefault();
        event.stopPropagation();
      }}
    />
  );
}
