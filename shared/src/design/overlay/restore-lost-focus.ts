import { isTouchOnly } from '@/platform/platform';
import { moveFocus } from './move-focus';
import { findNeighbour, recordPosition } from './neighbour';
import { canFocus, FIELDS } from './tab-stops';

/** Focuses an element and scrolls to it only for keyboard users. */
function focusReplacement(element: HTMLElement | undefined, wasScrolledAway: boolean): void {
  if (!element) return;
  moveFocus(element);
  if (!wasScrolledAway && element.matches(':focus-visible')) element.scrollIntoView?.({ block: 'nearest' });
}

type TextField = HTMLInputElement | HTMLTextAreaElement;
const isTextField = (element: Element): element is TextField => element.matches(FIELDS) && 'value' in element;

/** Focuses the field that has replaced a removed one, with its text, after the layout has changed while typing. */
function focusSameField(removed: HTMLElement): boolean {
  if (!isTextField(removed) || !removed.value) return false;
  const isSame = (field: Element) =>
    isTextField(field) && field.tagName === removed.tagName && field.value === removed.value;
  const field = [...document.querySelectorAll<TextField>(FIELDS)].find(isSame);
  if (!field || !canFocus(field)) return false;
  moveFocus(field);
  // Fields such as e-mail addresses have no selection.
  if (removed.selectionStart !== null) field.setSelectionRange(removed.selectionStart, removed.selectionEnd);
  return true;
}

/** Keys that may remove the focused element; other keys may scroll. */
const ACTION_KEYS = /^(Enter| |Delete|Backspace)$/;

/** In an embedded page the focus may be with the page around it, from which it must not be taken. */
const isFocusLost = (): boolean =>
  document.activeElement === document.body && (window.parent === window || document.hasFocus());

/** Calls back when a disabled or hidden control is usable again or removed, unless the user moves the focus before. */
function whenUsableOrGone(control: HTMLElement, callback: () => void): void {
  const listeners = new AbortController();
  const { signal } = listeners;
  const observer = new MutationObserver(() => {
    if (control.isConnected && !canFocus(control)) return;
    listeners.abort();
    callback();
  });
  observer.observe(document, { subtree: true, childList: true, attributeFilter: ['disabled', 'inert'] });
  signal.addEventListener('abort', () => observer.disconnect());
  for (const type of ['focusin', 'pointerdown'])
    document.addEventListener(type, () => listeners.abort(), { capture: true, signal });
}

/**
 * Restores the focus when the focused element is removed or disabled; the browser would start again at the top of the
 * page. A removed element is replaced by its neighbour. A button that is disabled while its action runs gets the focus
 * back afterwards.
 */
export function restoreLostFocus(): void {
  // If the page was scrolled after the last action, a virtualized list may have removed the element (on slow computers
  // with a delay), and scrolling back to its neighbour would disturb the user.
  let hasScrolled = false;
  document.addEventListener('scroll', () => void (hasScrolled = true), { capture: true, passive: true });
  const onKeyDown = ({ key }: KeyboardEvent) => {
    if (ACTION_KEYS.test(key)) hasScrolled = false;
  };
  document.addEventListener('keydown', onKeyDown, { capture: true });
  document.addEventListener('focusout', ({ target, relatedTarget }) => {
    if (relatedTarget || !(target instanceof HTMLElement)) return;
    const wasScrolledAway = hasScrolled;
    const position = recordPosition(target);
    // On touch screens, focusing a field opens the keyboard.
    const canTakeOver = (next: HTMLElement | undefined) =>
      !next?.matches(FIELDS) || target.matches(FIELDS) || !isTouchOnly();
    const wasDisabled = !canFocus(target);
    const restore = () =>
      // Deferred, because the code that removed the element may move the focus itself.
      setTimeout(() => {
        if (!isFocusLost()) return;
        if (!target.isConnected) {
          if (focusSameField(target)) return;
          const next = findNeighbour(position);
          if (canTakeOver(next)) focusReplacement(next, wasScrolledAway);
        } else if (!canFocus(target)) whenUsableOrGone(target, restore);
        else if (wasDisabled) moveFocus(target);
      });
    restore();
  });
}
