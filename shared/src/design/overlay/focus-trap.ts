import { useEffect, useMemo, type RefObject } from 'react';
import { isTouchOnly } from '@/platform/platform';
import { toastPortalRoot } from '@/platform/toast/toast-store';
import { isComposing } from '../controls/input/composition';
import { nextOrder } from './overlay-stack';
import { openTraps, overlayOf, useReturnFocus } from './return-focus';
import { canFocus, FIELDS, tabStops } from './tab-stops';

/** Required selects; a dialog starts there as well. */
const REQUIRED_CHOICE = '[role=combobox][aria-required=true]';

/** The field that gets the initial focus. On touch screens only if it is the only one, as it opens the keyboard. */
function firstField(box: HTMLElement): HTMLElement | undefined {
  const fields = [...box.querySelectorAll<HTMLElement>(`${FIELDS},${REQUIRED_CHOICE}`)].filter(
    (field) => field.tabIndex >= 0 && canFocus(field),
  );
  return fields.length > 1 && isTouchOnly() ? undefined : fields[0];
}

/** Whether a focus move is allowed while a dialog is open: inside of it, to overlays above it, and to toasts. */
function mayTakeFocus(box: HTMLElement, target: HTMLElement): boolean {
  if (box.contains(target) || toastPortalRoot()?.contains(target)) return true;
  const [own, other] = [overlayOf(box), overlayOf(target)];
  return Boolean(own && other && Number(other.dataset['overlay']) >= Number(own.dataset['overlay']));
}

/** Whether an element is behind the topmost dialog. */
export function isBehindDialog(element: HTMLElement): boolean {
  const dialog = openTraps.at(-1)?.box;
  return dialog !== undefined && !mayTakeFocus(dialog, element);
}

/**
 * Traps the focus in a dialog while it is open and restores it afterwards. The initial focus is on the first text field
 * or required select; without one it is on the box itself (which needs `tabIndex={-1}`), so that an accidental Enter
 * does not confirm anything.
 */
export function useFocusTrap(box: RefObject<HTMLElement | null>, open: boolean): void {
  const order = useMemo(() => (open ? nextOrder() : 0), [open]);
  useEffect(() => {
    const dialog = box.current;
    if (!order || !dialog) return;
    const trap = { order, box: dialog };
    openTraps.push(trap);
    openTraps.sort((one, other) => one.order - other.order);
    const isTopmost = () => openTraps.at(-1) === trap;

    let lastFocused: HTMLElement = dialog;
    const reclaimFocus = () =>
      (lastFocused.isConnected ? lastFocused : dialog).focus({ preventScroll: true });
    const onTab = (event: KeyboardEvent) => {
      if (event.key !== 'Tab' || event.defaultPrevented || isComposing(event)) return;
      const stops = tabStops(dialog);
      const [first, last] = [stops[0], stops.at(-1)];
      const active = document.activeElement;
      const isAtEnd = event.shiftKey ? active === first || active === dialog : active === last;
      const isOutside = active === document.body;
      if (stops.length > 0 && !isAtEnd && !isOutside) return;
      event.preventDefault();
      (event.shiftKey ? last : first)?.focus();
    };
    // After Tab has left an iframe in the dialog, the focus is on the body.
    const onBodyTab = (event: KeyboardEvent) => {
      if (event.target === document.body && isTopmost()) onTab(event);
    };
    // Components behind the dialog may try to take the focus, such as the message box after sending.
    const onFocus = ({ target }: FocusEvent) => {
      if (!isTopmost() || !(target instanceof HTMLElement)) return;
      if (dialog.contains(target)) lastFocused = target;
      else if (!mayTakeFocus(dialog, target)) reclaimFocus();
    };
    // A press on the backdrop moves the focus to the body, as does the second click of the double click that opened
    // this.
    const onBackdropPress = () => {
      if (isTopmost() && document.activeElement === document.body && !isTouchOnly()) reclaimFocus();
    };
    const overlay = overlayOf(dialog);
    dialog.addEventListener('keydown', onTab);
    overlay?.addEventListener('mouseup', onBackdropPress);
    document.addEventListener('keydown', onBodyTab);
    document.addEventListener('focusin', onFocus);
    if (dialog.contains(document.activeElement)) lastFocused = document.activeElement as HTMLElement;
    else if (isTopmost()) (firstField(dialog) ?? dialog).focus({ preventScroll: true });
    return () => {
      openTraps.splice(openTraps.indexOf(trap), 1);
      dialog.removeEventListener('keydown', onTab);
      overlay?.removeEventListener('mouseup', onBackdropPress);
      document.removeEventListener('keydown', onBodyTab);
      document.removeEventListener('focusin', onFocus);
    };
  }, [box, order]);
  // Must come after the trap, which has to be removed before the focus can leave.
  useReturnFocus(box, open);
}
