import { memo, useRef } from 'react';
import { OverlayPortal, useFocusTrap, useOverlay } from '../../overlay';
import styles from './loading.module.css';
import { Spinner } from './Spinner';

interface LoadingComponentProps {
  displayText?: string;
  /** true: blocks the whole window; false: fills its parent. */
  isModal?: boolean;
  backgroundColor?: string;
  /** Applies only with `isModal`. */
  visible?: boolean;
  showCard?: boolean;
}

/** A loading indicator. The modal one cannot be dismissed by the user. */
export const LoadingComponent = memo(function LoadingComponent({
  displayText = '加载中...',
  isModal = true,
  backgroundColor,
  visible = true,
  showCard = isModal,
}: LoadingComponentProps) {
  const content = (
    <div className={isModal || showCard ? styles['card'] : styles['bare']} role="status">
      <Spinner size={36} />
      <span className={styles['text']}>{displayText}</span>
    </div>
  );
  if (!isModal)
    return (
      <div className={styles['region']} style={{ background: backgroundColor }}>
        {content}
      </div>
    );
  return visible ? (
    <OverlayPortal layer="loading" fades>
      <Veil background={backgroundColor}>{content}</Veil>
    </OverlayPortal>
  ) : null;
});

function Veil({ background, children }: { background: string | undefined; children: React.ReactNode }) {
  const veil = useRef<HTMLDivElement>(null);
  useOverlay({ open: true, kind: 'dialog' });
  // Prevents Enter from submitting the form below a second time.
  useFocusTrap(veil, true);
  return (
    <div ref={veil} tabIndex={-1} data-sw-ring="none" className={styles['veil']} style={{ background }}>
      {children}
    </div>
  );
}
