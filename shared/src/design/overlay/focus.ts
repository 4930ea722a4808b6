import { useEffect, useMemo, type RefObject } from 'react';
import { isTouchOnly } from '@/platform/platform';
import { toastPortalRoot } from '@/platform/toast/toast-store';
import { nextOrder } from './overlay-stack';
import { moveFocus } from './accidental-press';
import { findNeighbour, recordPosition } from './neighbour';
import { canFocus, tabStops } from './tab-stops';

/** Text fields. */
export const FIELDS =
  'input:not([type=hidden],[type=checkbox],[type=radio],[type=button],[type=submit]),textarea,[contenteditable=true]';

/** Required selects; a dialog starts there as well. */
const REQUIRED_CHOICE = '[role=combobox][aria-required=true]';

/** The field that gets the initial focus. On touch screens only if it is the only one, as it opens the keyboard. */
function firstField(box: HTMLElement): HTMLElement | undefined {
  const fields = [...box.querySelectorAll<HTMLElement>(`${FIELDS},${REQUIRED_CHOICE}`)].filter(
    (field) => field.tabIndex >= 0 && canFocus(field),
  );
  return fields.length > 1 && isTouchOnly() ? undefined : fields[0];
}

const overlayOf = (element: Element | null): HTMLElement | null =>
  element?.closest<HTMLElement>('[data-overlay]') ?? null;

/**
 * The elements to restore the focus to when an overlay closes, by preference. A menu that opened a dialog is gone when
 * the dialog closes; the trigger of the menu comes next.
 */
const returnTargets = new WeakMap<HTMLElement, HTMLElement[]>();

function currentReturnTargets(): HTMLElement[] {
  const { activeElement } = document;
  const active = activeElement instanceof HTMLElement && activeElement !== document.body && activeElement;
  // A button that is disabled while its action runs loses the focus; it was in the topmost dialog.
  const overlay = overlayOf(active || (traps.at(-1)?.box ?? null));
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
      const next = target ?? findNeighbour(position);
      if (next) moveFocus(next);
    };
  }, [box, open, targets, position]);
}

const traps: { order: number; box: HTMLElement }[] = [];

/** Whether a focus move is allowed while a dialog is open: inside of it, to overlays above it, and to toasts. */
function mayTakeFocus(box: HTMLElement, target: HTMLElement): boolean {
  if (box.contains(target) || toastPortalRoot()?.contains(target)) return true;
  const [own, other] = [overlayOf(box), overlayOf(target)];
  return Boolean(own && other && Number(other.dataset['overlay']) >= Number(own.dataset['overlay']));
}

/**
 * Traps the focus in a dialog while it is open and restores it afterwards. The initial focus is on the first text field
 * or required select; without one it is on the box itself (which needs `tabIndex={-1}`), so that an accidental Enter
 * does not confirm anything.
 */
export function useFocusTrap(box: RefObject<HTMLElement | null>, open: boolean): void {
  const order = useMemo(() => (open ? nextOrder() : 0), [open]);
  useEffect(() => {
    const element = box.current;
    if (!order || !element) return;
    const trap = { order, box: element };
    traps.push(trap);
    traps.sort((one, other) => one.order - other.order);

    let last: HTMLElement = element;
    const reclaimFocus = () => (last.isConnected ? last : element).focus({ preventScroll: true });
    const onTab = (event: KeyboardEvent) => {
      if (event.key !== 'Tab' || event.defaultPrevented) return;
      const stops = tabStops(element);
      const end = event.shiftKey ? stops[0] : stops.at(-1);
      const active = document.activeElement;
      const isLost = active === document.body;
      if (!isLost && active !== end && !(event.shiftKey && active === element) && end) return;
      event.preventDefault();
      (event.shiftKey ? stops.at(-1) : stops[0])?.focus();
    };
    // After Tab has left an iframe in the dialog, the focus is on the body.
    const onBodyTab = (event: KeyboardEvent) => {
      if (event.target === document.body && traps.at(-1) === trap) onTab(event);
    };
    // Components behind the dialog may try to take the focus, such as the message box after sending.
    const onFocus = ({ target }: FocusEvent) => {
      if (traps.at(-1) !== trap || !(target instanceof HTMLElement)) return;
      if (element.contains(target)) last = target;
      else if (!mayTakeFocus(element, target)) reclaimFocus();
    };
    // A press on the backdrop moves the focus to the body, as does the second click of the double click that opened
    // this.
    const onBackdropPress = () => {
      if (traps.at(-1) === trap && document.activeElement === document.body && !isTouchOnly()) reclaimFocus();
    };
    const overlay = overlayOf(element);
    element.addEventListener('keydown', onTab);
    overlay?.addEventListener('mouseup', onBackdropPress);
    document.addEventListener('keydown', onBodyTab);
    document.addEventListener('focusin', onFocus);
    if (element.contains(document.activeElement)) last = document.activeElement as HTMLElement;
    else if (traps.at(-1) === trap) (firstField(element) ?? element).focus({ preventScroll: true });
    return () => {
      traps.splice(traps.indexOf(trap), 1);
      element.removeEventListener('keydown', onTab);
      overlay?.removeEventListener('mouseup', onBackdropPress);
      document.removeEventListener('keydown', onBodyTab);
      document.removeEventListener('focusin', onFocus);
    };
  }, [box, order]);
  // Must come after the trap, which has to be removed before the focus can leave.
  useReturnFocus(box, open);
}
