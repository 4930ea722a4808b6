import { isBehindDialog } from '../../overlay/focus-trap';
import { isComposing } from './composition';
import { putText } from './write-text';

type Field = HTMLInputElement | HTMLTextAreaElement;

interface Snapshot {
  text: string;
  start: number | null;
  end: number | null;
}
/** The user's edits of a field since its text was last changed by code. */
interface History {
  past: Snapshot[];
  future: Snapshot[];
  currentText: string;
  /** The `inputType` that further input may be merged with; undefined if the next input starts a new step. */
  mergeType: string | undefined;
  caret: number | null;
  time: number;
}

const PAUSE_MS = 1000;
const MAX_STEPS = 200;

/** Returns the editable text field of an event. Other inputs, such as checkboxes and dates, have no caret. */
function textFieldOf({ target }: Event): Field | null {
  const isField = target instanceof HTMLInputElement || target instanceof HTMLTextAreaElement;
  return isField && target.selectionStart !== null && !target.readOnly ? target : null;
}

const takeSnapshot = ({ value, selectionStart, selectionEnd }: Field): Snapshot => ({
  text: value,
  start: selectionStart,
  end: selectionEnd,
});

/** Whether an input continues the previous one (typing or deleting at the same place), so that one undo reverts both. */
function continuesStep(event: InputEvent, history: History, { start, end }: Snapshot): boolean {
  if (event.inputType !== history.mergeType) return false;
  const isAtCaret = start === end && end === history.caret;
  return event.isComposing || (isAtCaret && event.timeStamp - history.time < PAUSE_MS);
}

/**
 * Gives each text field its own undo history. The browser has one history for the whole page: it continues in other
 * fields, undoes single letters in controlled inputs and restores parts of a message that was already sent. A history is
 * reset when code changes the text, except in forms with `data-undo-fills`: there the change is an undo step, because it
 * may have replaced the user's text.
 */
export function installFieldUndo(): void {
  const histories = new WeakMap<Field, History>();
  const historyOf = (field: Field): History => {
    const existing = histories.get(field);
    if (existing?.currentText === field.value) return existing;
    const keepsHistory = existing && field.closest('[data-undo-fills]');
    const history: History = {
      past: keepsHistory ? [...existing.past, { text: existing.currentText, start: null, end: null }] : [],
      future: [],
      currentText: field.value,
      mergeType: undefined,
      caret: null,
      time: 0,
    };
    histories.set(field, history);
    return history;
  };

  const step = (field: Field, isUndo: boolean) => {
    const history = historyOf(field);
    const [from, to] = isUndo ? [history.past, history.future] : [history.future, history.past];
    const current = takeSnapshot(field);
    // Skips steps without a change, such as a cancelled composition.
    let next = from.pop();
    while (next?.text === current.text) next = from.pop();
    if (!next) return;
    to.push(current);
    history.mergeType = undefined;
    putText(field, next.text, isUndo ? 'historyUndo' : 'historyRedo');
    field.setSelectionRange(next.start ?? next.text.length, next.end ?? next.text.length);
  };

  document.addEventListener('keydown', (event) => {
    const { key, ctrlKey, metaKey, shiftKey, altKey, defaultPrevented } = event;
    const field = textFieldOf(event);
    if (!field || defaultPrevented || altKey || ctrlKey === metaKey || isComposing(event)) return;
    const letter = key.toLowerCase();
    if (letter !== 'z' && !(letter === 'y' && ctrlKey)) return;
    event.preventDefault();
    step(field, letter === 'z' && !shiftKey);
  });
  document.addEventListener('compositionstart', (event) => {
    const field = textFieldOf(event);
    if (field) historyOf(field).mergeType = undefined;
  });
  document.addEventListener(
    'beforeinput',
    (event) => {
      const { inputType, data, timeStamp, target } = event;
      const isHistory = inputType.startsWith('history');
      // While no field has the focus, the browser selects the last edited one.
      if (isHistory && target instanceof HTMLElement && isBehindDialog(target)) {
        event.preventDefault();
        event.stopPropagation();
        return;
      }
      const field = textFieldOf(event);
      if (!field) return;
      // Undo and redo from a menu.
      if (isHistory) {
        event.preventDefault();
        step(field, inputType === 'historyUndo');
        return;
      }
      const history = historyOf(field);
      const current = takeSnapshot(field);
      if (!continuesStep(event, history, current)) history.past.push(current);
      if (history.past.length > MAX_STEPS) history.past.shift();
      history.future = [];
      const canMerge = event.isComposing || data?.length === 1 || inputType.startsWith('deleteContent');
      history.mergeType = canMerge ? inputType : undefined;
      history.time = timeStamp;
    },
    true,
  );
  // Runs after React's handlers, which may have corrected the typed text.
  document.addEventListener('input', (event) => {
    const field = textFieldOf(event);
    const history = field && histories.get(field);
    if (!history) return;
    history.currentText = field.value;
    history.caret = field.selectionEnd;
  });
}
