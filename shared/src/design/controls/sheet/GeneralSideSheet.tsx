import { useEffect, useState, type CSSProperties, type ReactNode } from 'react';
import { ignoreSecondClick, OverlayPortal, useBackdropPress, useDialog } from '../../overlay';
import { classes } from '../style';
import { BACKDROP_ENABLE_DELAY_MS, DEFAULT_WIDTH, resolvePanelWidth, SLIDE_DURATION_MS } from './panel-width';
import styles from './sheet.module.css';

export interface GeneralSideSheetProps {
  visible: boolean;
  onClose: () => void;
  children?: ReactNode;
  /** In px, or a CSS length; limited to the window width. */
  width?: number | string;
  /** Whether a backdrop press and Escape close it. */
  closable?: boolean;
  accessibilityLabel?: string;
  /** Duration of the slide transition. */
  slideMs?: number;
}

/** A panel that slides in from the right over the dimmed page. */
export function GeneralSideSheet({ visible, slideMs = SLIDE_DURATION_MS, ...panel }: GeneralSideSheetProps) {
  const [isMounted, setMounted] = useState(visible);
  if (visible && !isMounted) setMounted(true);
  useEffect(() => {
    if (visible) return;
    const timer = setTimeout(() => setMounted(false), slideMs);
    return () => clearTimeout(timer);
  }, [visible, slideMs]);
  return isMounted ? (
    <OverlayPortal layer="sheet">
      <Panel visible={visible} slideMs={slideMs} {...panel} />
    </OverlayPortal>
  ) : null;
}

function Panel({
  visible,
  onClose,
  children,
  width = DEFAULT_WIDTH,
  closable = true,
  accessibilityLabel,
  slideMs,
}: GeneralSideSheetProps) {
  const dismiss = closable ? onClose : undefined;
  const dialog = useDialog({ open: visible, name: accessibilityLabel, onDismiss: dismiss });
  const pressBackdrop = useBackdropPress(visible, BACKDROP_ENABLE_DELAY_MS, dismiss);
  const slide: CSSProperties & Record<`--${string}`, string> = {
    '--slide': `${resolvePanelWidth(width, window.innerWidth)}px`,
    '--slide-time': `${slideMs}ms`,
  };
  return (
    <div className={classes(styles['layer'], !visible && styles['leaving'])} style={slide}>
      {/* oxlint-disable-next-line jsx-a11y/no-static-element-interactions, jsx-a11y/click-events-have-key-events */}
      <div className={styles['backdrop']} data-testid="sheet-backdrop" onClick={pressBackdrop} />
      <div
        {...dialog}
        inert={!visible}
        onClickCapture={(event) => ignoreSecondClick(event.currentTarget)}
        className={styles['panel']}
        style={{ width }}
      >
        {children}
      </div>
    </div>
  );
}
