import { useRef } from 'react';
import { useFocusTrap } from './focus';
import { useOverlay } from './useOverlay';

export interface DialogOptions {
  open?: boolean;
  /** The dialog's name, unless a title in it names it. */
  name?: string | undefined;
  titleId?: string | undefined;
  /** What Escape asks for. Absent: only the owner can take the dialog away. */
  onDismiss?: (() => void) | undefined;
}

/** What makes a box a dialog, to be spread on it: its name, the keyboard kept inside, Escape to dismiss it. */
export function useDialog({ open = true, name, titleId, onDismiss }: DialogOptions) {
  const box = useRef<HTMLDivElement>(null);
  useOverlay({ open, kind: 'dialog', onEscape: onDismiss });
  useFocusTrap(box, open);
  return {
    ref: box,
    role: 'dialog',
    'aria-modal': true,
    'aria-labelledby': titleId,
    'aria-label': titleId ? undefined : name,
    tabIndex: -1,
    'data-sw-ring': 'none',
  } as const;
}
