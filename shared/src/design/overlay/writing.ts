import { isWordWritten } from '../controls/input/composition';
import { FIELDS } from './focus';

const PAUSE_MS = 1000;

/** Whether the focus is in a field that holds words. */
export function isWriting(): boolean {
  const { activeElement } = document;
  // The cells of a table in a mail lie in a tree of their own.
  const field = activeElement?.shadowRoot?.activeElement ?? activeElement;
  return field?.matches(FIELDS) === true && ('value' in field ? field.value : field.textContent) !== '';
}

/** Whoever has pressed a field thinks before the first word. */
const FIRST_WORD_MS = 3000;
let pressed: { field: Element; until: number } | null = null;

function notePress({ target }: PointerEvent): void {
  const field = target instanceof Element ? target.closest(FIELDS) : null;
  pressed = field && { field, until: performance.now() + FIRST_WORD_MS };
}
/** Called once, when the client starts. */
export const noteFieldPresses = (): void =>
  document.addEventListener('pointerdown', notePress, { capture: true, passive: true });
/** A field that has the focus by itself says nothing. */
export const isAboutToWrite = (): boolean =>
  pressed !== null && pressed.field === document.activeElement && performance.now() < pressed.until;

/** Whether what comes late, though the user has asked for it, would take the keyboard from another field. */
export const isFieldInUse = (): boolean => isWriting() || isAboutToWrite();

/** Whether that is done in a panel beside the page: another tab in front would get the rest of the sentence. */
export const isWritingInPanel = (): boolean =>
  isFieldInUse() && document.activeElement?.closest('aside') != null;

/** Runs at once, or when whoever writes makes a pause: a dialog would take what comes next into its own field. */
export function afterWriting(work: () => void): void {
  if (!isFieldInUse()) {
    work();
    return;
  }
  const end = () => {
    // Whoever looks for a sign among those that an input method offers presses no key.
    if (isWordWritten() || isAboutToWrite()) return wait();
    document.removeEventListener('keydown', wait, true);
    work();
  };
  let timer = setTimeout(end, PAUSE_MS);
  const wait = () => {
    clearTimeout(timer);
    timer = setTimeout(end, PAUSE_MS);
  };
  document.addEventListener('keydown', wait, true);
}
