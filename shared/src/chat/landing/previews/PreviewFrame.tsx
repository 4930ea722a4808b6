import { X } from 'lucide-react';
import type { ReactNode } from 'react';
import { GeneralPressable } from '@/design/controls/pressable';
import { classes } from '@/design/controls/style';
import { OverlayPortal, useBackdropPress, useDialog } from '@/design/overlay';
import { getHostBridge } from '@/platform/host-bridge';
import { isDesktopHost } from '@/platform/platform';
import styles from './preview-frame.module.css';

interface PreviewFrameProps {
  title: string;
  isMobile: boolean;
  onClose: () => void;
  children: ReactNode;
}

/** Ignores the second click of the double click that opened the preview. */
const DOUBLE_CLICK_MS = 300;

/** Large panel over a dimmed window, with a close button beside it; on phones a sheet with its own close button. */
export const PreviewFrame = (props: PreviewFrameProps) => (
  <OverlayPortal layer="modal" fades>
    <Frame {...props} />
  </OverlayPortal>
);

function Frame({ title, isMobile, onClose, children }: PreviewFrameProps) {
  const dialog = useDialog({ name: title, onDismiss: onClose });
  const pressBackdrop = useBackdropPress(true, DOUBLE_CLICK_MS, onClose);
  // The frameless window has its own close button in that corner.
  const hasTitleBar = isDesktopHost() && getHostBridge() !== undefined;
  return (
    <div {...dialog} className={classes(styles.layer, isMobile && styles.low)}>
      {/* oxlint-disable-next-line jsx-a11y/no-static-element-interactions, jsx-a11y/click-events-have-key-events */}
      <div className={styles.backdrop} data-testid="preview-backdrop" onClick={pressBackdrop} />
      {isMobile ? null : (
        <GeneralPressable
          className={classes(styles.close, hasTitleBar && styles.belowTitleBar)}
          accessibilityLabel="关闭预览"
          onPress={() => onClose()}
        >
          <X size={16} strokeWidth={2} aria-hidden />
        </GeneralPressable>
      )}
      <div className={styles.panel}>{children}</div>
    </div>
  );
}
