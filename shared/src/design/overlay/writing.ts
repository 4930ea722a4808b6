import { isWordWritten } from '../controls/input/composition';
import { FIELDS } from './focus';

const PAUSE_MS = 1000;

/** Whether the focus is in a field that holds words. */
export function isWriting(): boolean {
  const field = document.activeElement;
  return field?.matches(FIELDS) === true && ('value' in field ? field.value : field.textContent) !== '';
}

/** Runs at once, or when whoever writes makes a pause: a dialog would take what comes next into its own field. */
export function afterWriting(work: () => void): void {
  if (!isWriting()) {
    work();
    return;
  }
  const end = () => {
    // Whoever looks for a sign among those that an input method offers presses no key.
    if (isWordWritten()) return wait();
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
