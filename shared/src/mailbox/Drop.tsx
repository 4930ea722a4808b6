import { useEffect, useEffectEvent, type ReactNode } from 'react';
import { usePresence } from '@/design/controls/popover';
import { useDialog } from '@/design/overlay';
import styles from './drop.module.css';

interface DropProps {
  open: boolean;
  label: string;
  onClose: () => void;
  /** Of the list below it: pixels or per cent. */
  maxHeight: number | string;
  children: ReactNode;
}

const CLOSE_MS = 250;

/** A list of choices that comes down over the mails and dims them. */
export const Drop = (props: DropProps) => (usePresence(props.open, CLOSE_MS) ? <Panel {...props} /> : null);

function Panel({ open, label, onClose, maxHeight, children }: DropProps) {
  const dialog = useDialog({ open, name: label, onDismiss: onClose });
  const box = dialog.ref;
  const closeFromOutside = useEffectEvent(({ target }: PointerEvent) => {
    // Its own button and the dimmed mails are in the list's pane.
    if (open && !box.current?.closest('section')?.contains(target as Node)) onClose();
  });
  useEffect(() => {
    const listen = (event: PointerEvent) => closeFromOutside(event);
    document.addEventListener('pointerdown', listen);
    return () => document.removeEventListener('pointerdown', listen);
  }, []);
  return (
    <div className={styles.layer} data-leaving={!open || undefined}>
      {/* Escape does the same for the keyboard. */}
      {/* oxlint-disable-next-line jsx-a11y/no-static-element-interactions, jsx-a11y/click-events-have-key-events */}
      <div className={styles.dim} onClick={onClose} />
      <div {...dialog} className={styles.panel} style={{ maxHeight }}>
        {children}
      </div>
    </div>
  );
}

/** One of the choices. */
export const Choice = ({
  isChosen,
  onChoose,
  children,
}: {
  isChosen: boolean;
  onChoose: () => void;
  children: ReactNode;
}) => (
  <button
    type="button"
    className={styles.choice}
    aria-current={isChosen || undefined}
    onClick={() => onChoose()}
  >
    {children}
    {isChosen ? <i aria-hidden /> : null}
  </button>
);
