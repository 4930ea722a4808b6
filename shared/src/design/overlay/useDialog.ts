import { useRef } from 'react';
import { useFocusTrap } from './focus-trap';
import { useOverlay } from './useOverlay';

export interface DialogOptions {
  open?: boolean;
  /** The accessible name, if there is no title element. */
  name?: string | undefined;
  titleId?: string | undefined;
  /** Called on Escape. If absent, the user cannot dismiss the dialog. */
  onDismiss?: (() => void) | undefined;
}

/** Returns the props that make an element a dialog, with a focus trap and Escape. */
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
