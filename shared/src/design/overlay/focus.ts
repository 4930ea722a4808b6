import { useEffect, useMemo, type RefObject } from 'react';
import { isTouchOnly } from '@/platform/platform';
import { toastPortalRoot } from '@/platform/toast/toast-store';
import { nextOrder } from './escape';
import { handFocusOn } from './late-press';
import { neighbourOf, wayUp } from './neighbour';
import { canFocus, tabStops } from './tab-stops';

/** What is written in. */
export const FIELDS =
  'input:not([type=hidden],[type=checkbox],[type=radio],[type=button],[type=submit]),textarea,[contenteditable=true]';

/** Nothing can be done without it either. */
const REQUIRED_CHOICE = '[role=combobox][aria-required=true]';

/** Where a dialog begins. Under fingers only one that asks for a single thing begins in its field. */
function firstField(box: HTMLElement): HTMLElement | undefined {
  const fields = [...box.querySelectorAll<HTMLElement>(`${FIELDS},${REQUIRED_CHOICE}`)].filter(
    (field) => field.tabIndex >= 0 && canFocus(field),
  );
  return fields.length > 1 && isTouchOnly() ? undefined : fields[0];
}

const overlayOf = (element: Element | null): HTMLElement | null =>
  element?.closest<HTMLElement>('[data-overlay]') ?? null;

/** Where the focus was when an overlay opened. A menu that opened a dialog is gone when the dialog closes: then
 * the place goes back to whatever had opened the menu. */
const origins = new WeakMap<HTMLElement, HTMLElement[]>();

function currentPlaces(): HTMLElement[] {
  const { activeElement } = document;
  const active = activeElement instanceof HTMLElement && activeElement !== document.body && activeElement;
  // A button that is switched off while its work is done loses the focus: it stood in the foremost dialog.
  const overlay = overlayOf(active || (traps.at(-1)?.box ?? null));
  return [...(active ? [active] : []), ...((overlay && origins.get(overlay)) ?? [])];
}

/**
 * Gives the focus back to where it was before `open`, or beside what has been deleted there, unless it has meanwhile
 * moved elsewhere on purpose.
 */
export function useReturnFocus(box: RefObject<HTMLElement | null>, open: boolean): void {
  // Read while drawing: once effects run, a field inside may have taken the focus and a menu may be gone.
  const places = useMemo(() => (open ? currentPlaces() : []), [open]);
  const way = useMemo(() => wayUp(places.at(-1)), [places]);
  useEffect(() => {
    if (!open) return;
    const element = box.current;
    const overlay = overlayOf(element);
    if (overlay) origins.set(overlay, places);
    return () => {
      const active = document.activeElement;
      if (active && active !== document.body && !element?.contains(active)) return;
      // What opened it may be switched off by what was done there.
      const place = places.find((one) => one.isConnected && canFocus(one));
      const next = place ?? neighbourOf(way);
      if (next) handFocusOn(next);
    };
  }, [box, open, places, way]);
}

const traps: { order: number; box: HTMLElement }[] = [];

/** The focus may go to this dialog, to what was opened above it, and to toasts. */
function mayTakeFocus(box: HTMLElement, target: HTMLElement): boolean {
  if (box.contains(target) || toastPortalRoot()?.contains(target)) return true;
  const [own, other] = [overlayOf(box), overlayOf(target)];
  return Boolean(own && other && Number(other.dataset['overlay']) >= Number(own.dataset['overlay']));
}

/**
 * Keeps the keyboard inside a dialog while it is open and gives the focus back afterwards. The dialog starts at
 * its first text field or required choice; without one the box itself takes the focus (give it `tabIndex={-1}`), so that a hasty
 * Enter confirms nothing.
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
    const giveBack = () => (last.isConnected ? last : element).focus({ preventScroll: true });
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
    // The tab key has left a document inside the dialog, where nobody hears it.
    const onLostTab = (event: KeyboardEvent) => {
      if (event.target === document.body && traps.at(-1) === trap) onTab(event);
    };
    // Something in the page behind (a chat box after sending, say) may ask for the focus while a dialog is open.
    const onFocus = ({ target }: FocusEvent) => {
      if (traps.at(-1) !== trap || !(target instanceof HTMLElement)) return;
      if (element.contains(target)) last = target;
      else if (!mayTakeFocus(element, target)) giveBack();
    };
    // A press on the dimmed page leaves the focus nowhere, as does the second half of the double-click that opened this.
    const onPressBeside = () => {
      if (traps.at(-1) === trap && document.activeElement === document.body && !isTouchOnly()) giveBack();
    };
    const overlay = overlayOf(element);
    element.addEventListener('keydown', onTab);
    overlay?.addEventListener('mouseup', onPressBeside);
    document.addEventListener('keydown', onLostTab);
    document.addEventListener('focusin', onFocus);
    if (element.contains(document.activeElement)) last = document.activeElement as HTMLElement;
    else if (traps.at(-1) === trap) (firstField(element) ?? element).focus({ preventScroll: true });
    return () => {
      traps.splice(traps.indexOf(trap), 1);
      element.removeEventListener('keydown', onTab);
      overlay?.removeEventListener('mouseup', onPressBeside);
      document.removeEventListener('keydown', onLostTab);
      document.removeEventListener('focusin', onFocus);
    };
  }, [box, order]);
  // After the trap: it must be gone before the focus can leave.
  useReturnFocus(box, open);
}
