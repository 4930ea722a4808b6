import { useEffect, useMemo, type RefObject } from 'react';
import { moveFocus } from './move-focus';
import { findNeighbour, recordPosition } from './neighbour';
import { canFocus } from './tab-stops';

/** The overlay around an element. Its `data-overlay` attribute contains its order in the stack. */
export const overlayOf = (element: Element | null): HTMLElement | null =>
  element?.closest<HTMLElement>('[data-overlay]') ?? null;

/** The dialogs that trap the focus, the topmost last; see `focus-trap.ts`. */
export const openTraps: { order: number; box: HTMLElement }[] = [];

/**
 * The elements to restore the focus to when an overlay closes, by preference. A menu that opened a dialog is gone when
 * the dialog closes; the trigger of the menu comes next.
 */
const returnTargets = new WeakMap<HTMLElement, HTMLElement[]>();

function currentReturnTargets(): HTMLElement[] {
  const { activeElement } = document;
  const active = activeElement instanceof HTMLElement && activeElement !== document.body && activeElement;
  // A button that is disabled while its action runs loses the focus; it was in the topmost dialog.
  const overlay = overlayOf(active || (openTraps.at(-1)?.box ?? null));
  return [...(active ? [active] : []), ...((overlay && returnTargets.get(overlay)) ?? [])];
}

/**
 * Restores the previous focus when `open` ends, unless the user moved it elsewhere. If the element was deleted, its
 * neighbour gets the focus.
 */
export function useReturnFocus(box: RefObject<HTMLElement | null>, open: boolean): void {
  // Read during render: when effects run, a field inside may already have the focus and a menu may be gone.
  const targets = useMemo(() => (open ? currentReturnTargets() : []), [open]);
  const position = useMemo(() => recordPosition(targets.at(-1)), [targets]);
  useEffect(() => {
    if (!open) return;
    const element = box.current;
    const overlay = overlayOf(element);
    if (overlay) returnTargets.set(overlay, targets);
    return () => {
      const active = document.activeElement;
      if (active && active !== document.body && !element?.contains(active)) return;
      // The trigger may be disabled as a result of the action.
      const target = targets.find((candidate) => candidate.isConnected && canFocus(candidate));
      // Nothing had the focus if a link opened this. Then the page gets it, not its last control.
      const next = target ?? findNeighbour(position) ?? document.querySelector<HTMLElement>('main[tabindex]');
      if (next) moveFocus(next);
    };
  }, [box, open, targets, position]);
}
