import { hasOpenComposition } from '../controls/input/composition';
import { FIELDS } from './tab-stops';

const PAUSE_MS = 1000;

function focusedField(): Element | null {
  const { activeElement } = document;
  // Table cells in the mail editor are in a shadow tree.
  const active = activeElement?.shadowRoot?.activeElement ?? activeElement;
  return active?.matches(FIELDS) ? active : null;
}

/** Whether a non-empty text field has the focus. */
export function isTyping(): boolean {
  const field = focusedField();
  return field !== null && ('value' in field ? field.value : field.textContent) !== '';
}

/** Focuses an element that the user has not asked for, unless he is in a text field: his next letters would land elsewhere. */
export function offerFocus(element: HTMLElement | null): void {
  if (!focusedField()) element?.focus({ preventScroll: true });
}

/** Time between pressing a field and typing the first word. */
const FIRST_WORD_MS = 3000;
let lastPress: { field: Element; until: number } | null = null;

function onPointerDown({ target }: PointerEvent): void {
  const field = target instanceof Element ? target.closest(FIELDS) : null;
  lastPress = field && { field, until: performance.now() + FIRST_WORD_MS };
}
/** Starts recording presses for `isAboutToType`; called once at startup. */
export const trackFieldPresses = (): void =>
  document.addEventListener('pointerdown', onPointerDown, { capture: true, passive: true });
/** Whether the user has just pressed the focused field. Fields focused by code do not count. */
export const isAboutToType = (): boolean =>
  lastPress !== null && lastPress.field === document.activeElement && performance.now() < lastPress.until;

/** Whether moving the focus now would interrupt typing. */
export const isFieldInUse = (): boolean => isTyping() || isAboutToType();

/** Whether the user is typing in the side panel; switching its tab would then redirect the input. */
export const isTypingInPanel = (): boolean =>
  isFieldInUse() && document.activeElement?.closest('aside') != null;

/** Runs a callback immediately, or after a pause if the user is typing; used to open dialogs that take the focus. */
export function runAfterTyping(callback: () => void): void {
  if (!isFieldInUse()) {
    callback();
    return;
  }
  const finish = () => {
    // No keys are pressed while the user looks for a candidate of the input method.
    if (hasOpenComposition() || isAboutToType()) return wait();
    document.removeEventListener('keydown', wait, true);
    callback();
  };
  let timer = setTimeout(finish, PAUSE_MS);
  const wait = () => {
    clearTimeout(timer);
    timer = setTimeout(finish, PAUSE_MS);
  };
  document.addEventListener('keydown', wait, true);
}
