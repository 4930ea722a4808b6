import { useEffect, useEffectEvent, type ReactNode } from 'react';
import { usePresence } from '@/design/controls/popover';
import { useDialog } from '@/design/overlay';
import styles from './drop.module.css';

interface DropdownProps {
  open: boolean;
  label: string;
  onClose: () => void;
  /** The maximum height in pixels, or in per cent of the list below. */
  maxHeight: number | string;
  children: ReactNode;
}

const CLOSE_MS = 250;

/** A dropdown panel over the list of mails, which it dims. */
export const Dropdown = (props: DropdownProps) =>
  usePresence(props.open, CLOSE_MS) ? <Panel {...props} /> : null;

function Panel({ open, label, onClose, maxHeight, children }: DropdownProps) {
  const dialog = useDialog({ open, name: label, onDismiss: onClose });
  const box = dialog.ref;
  const closeFromOutside = useEffectEvent(({ target }: PointerEvent) => {
    // The panel's button and the dimmed mails have their own handlers.
    if (open && !box.current?.closest('section')?.contains(target as Node)) onClose();
  });
  useEffect(() => {
    const listen = (event: PointerEvent) => closeFromOutside(event);
    document.addEventListener('pointerdown', listen);
    return () => document.removeEventListener('pointerdown', listen);
  }, []);
  return (
    <div className={styles.layer} data-leaving={!open || undefined}>
      {/* Keyboard users close the panel with Escape. */}
      {/* oxlint-disable-next-line jsx-a11y/no-static-element-interactions, jsx-a11y/click-events-have-key-events */}
      <div className={styles.backdrop} onClick={onClose} />
      <div {...dialog} className={styles.panel} style={{ maxHeight }}>
        {children}
      </div>
    </div>
  );
}

/** An option in the panel. */
export const DropdownOption = ({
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
