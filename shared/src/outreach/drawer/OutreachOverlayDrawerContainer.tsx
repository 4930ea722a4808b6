import { useEffect, useRef, useState, type CSSProperties, type ReactNode } from 'react';
import { usePresence } from '@/design/controls/popover';
import { ResizeHandle } from '@/design/controls/resize-handle';
import { useOverlay, useReturnFocus } from '@/design/overlay';
import styles from './drawer.module.css';
import { drawerWidth, writeStoredSidebarWidth, type DrawerArea, type DrawerWidths } from './widths';

const EXIT_DURATION_MS = 220;

interface OutreachOverlayDrawerContainerProps extends DrawerArea {
  open: boolean;
  /** Called for Escape and clicks outside while the drawer overlays the page. The caller closes it. */
  onClose: () => void;
  label: string;
  widths: DrawerWidths;
  children: ReactNode;
}

/**
 * A resizable drawer at the right of a page, which stores its width and mounts its children only while visible. Above the page, it has
 * a backdrop that fills the nearest positioned ancestor. No screen has one beside the page yet.
 */
export function OutreachOverlayDrawerContainer(props: OutreachOverlayDrawerContainerProps) {
  const isPresent = usePresence(props.open, EXIT_DURATION_MS);
  return isPresent && props.containerWidth > 0 ? <Drawer {...props} /> : null;
}

/** Makes the page under a drawer's backdrop inert for the keyboard too. Other drawers manage their own state. */
function coverPage(layer: HTMLElement): () => void {
  const covered = [...(layer.parentElement?.children ?? [])].filter(
    (other): other is HTMLElement =>
      other instanceof HTMLElement && !other.inert && !('drawer' in other.dataset),
  );
  for (const other of covered) other.inert = true;
  return () => {
    for (const other of covered) other.inert = false;
  };
}

function Drawer({ open, onClose, label, widths, children, ...area }: OutreachOverlayDrawerContainerProps) {
  const { overlay = false, inset = 0 } = area;
  const layer = useRef<HTMLDivElement>(null);
  const panel = useRef<HTMLElement>(null);
  const [chosenWidth, setChosenWidth] = useState<number | null>(null);
  const width = drawerWidth(widths, area, chosenWidth);
  const isModal = open && overlay;
  useOverlay({ open: isModal, kind: 'dialog', onEscape: onClose });
  useEffect(() => {
    if (!isModal || !layer.current) return;
    if (!panel.current?.contains(document.activeElement)) panel.current?.focus({ preventScroll: true });
    return coverPage(layer.current);
  }, [isModal]);
  // Must come after the effect above: focus can only return once the page is no longer inert.
  useReturnFocus(panel, isModal);

  const size: CSSProperties & Record<`--${string}`, string> = {
    '--drawer-width': `${width}px`,
    '--drawer-inset': `${overlay ? inset : 0}px`,
    '--drawer-leaves-in': `${EXIT_DURATION_MS}ms`,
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
          // Sets only the CSS variable while dragging, to avoid re-rendering the content.
          onMove={(next) => layer.current?.style.setProperty('--drawer-width', `${next}px`)}
          onSettled={(next) => {
            setChosenWidth(next);
            writeStoredSidebarWidth(widths.storageKey, next);
          }}
        />
        <div className={styles.card}>{children}</div>
      </aside>
    </div>
  );
}
