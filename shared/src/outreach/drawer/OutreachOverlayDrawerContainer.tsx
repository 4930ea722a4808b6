import { useEffect, useRef, useState, type CSSProperties, type ReactNode } from 'react';
import { usePresence } from '@/design/controls/popover';
import { ResizeHandle } from '@/design/controls/resize-handle';
import { useOverlay, useReturnFocus } from '@/design/overlay';
import styles from './drawer.module.css';
import { drawerWidth, writeStoredSidebarWidth, type DrawerArea, type DrawerWidths } from './widths';

const LEAVES_IN_MS = 220;

interface OutreachOverlayDrawerContainerProps extends DrawerArea {
  open: boolean;
  /** Asked for by Escape and by a press beside it, while it lies over the page. The drawer never closes by itself. */
  onClose: () => void;
  label: string;
  widths: DrawerWidths;
  children: ReactNode;
}

/**
 * The drawer at the right of a page: over it with a veil, or beside it. As wide as the user draws it, also the next
 * time. It lies in the nearest positioned box, and what is in it is drawn only while it can be seen.
 */
export function OutreachOverlayDrawerContainer(props: OutreachOverlayDrawerContainerProps) {
  const isDrawn = usePresence(props.open, LEAVES_IN_MS);
  return isDrawn && props.containerWidth > 0 ? <Drawer {...props} /> : null;
}

function Drawer({ open, onClose, label, widths, children, ...area }: OutreachOverlayDrawerContainerProps) {
  const { overlay = false, inset = 0 } = area;
  const layer = useRef<HTMLDivElement>(null);
  const panel = useRef<HTMLElement>(null);
  const [chosen, setChosen] = useState<number | null>(null);
  const width = drawerWidth(widths, area, chosen);
  const covers = open && overlay;
  useOverlay({ open: covers, kind: 'dialog', onEscape: onClose });
  useEffect(() => {
    const { current: box } = layer;
    if (!covers || !box) return;
    if (!panel.current?.contains(document.activeElement)) panel.current?.focus({ preventScroll: true });
    // What lies under the veil is out of reach for the keyboard too; another drawer looks after itself.
    const covered = [...(box.parentElement?.children ?? [])].filter(
      (other): other is HTMLElement =>
        other instanceof HTMLElement && !other.inert && !('drawer' in other.dataset),
    );
    for (const other of covered) other.inert = true;
    return () => {
      for (const other of covered) other.inert = false;
    };
  }, [covers]);
  // After the page is within reach again.
  useReturnFocus(panel, covers);

  const size: CSSProperties & Record<`--${string}`, string> = {
    '--drawer-width': `${width}px`,
    '--drawer-inset': `${overlay ? inset : 0}px`,
    '--drawer-leaves-in': `${LEAVES_IN_MS}ms`,
  };
  return (
    <div
      ref={layer}
      className={styles.layer}
      style={size}
      data-drawer
      data-overlay-drawer={overlay || undefined}
      data-leaving={!open || undefined}
    >
      {overlay ? (
        <button
          type="button"
          className={styles.scrim}
          tabIndex={-1}
          aria-label="关闭右侧抽屉"
          onClick={onClose}
        />
      ) : null}
      <aside ref={panel} className={styles.panel} aria-label={label} tabIndex={-1} data-sw-ring="none">
        <ResizeHandle
          label="调整面板宽度"
          edge="left"
          hasGrip
          width={width}
          limits={() => widths.limits(area)}
          // While it is drawn only the box changes; its content is not drawn anew.
          onMove={(next) => layer.current?.style.setProperty('--drawer-width', `${next}px`)}
          onSettled={(next) => {
            setChosen(next);
            writeStoredSidebarWidth(widths.storageKey, next);
          }}
        />
        <div className={styles.card}>{children}</div>
      </aside>
    </div>
  );
}
