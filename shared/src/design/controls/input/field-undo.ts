import { isComposing } from './composition';
import { putText } from './write-text';

type Field = HTMLInputElement | HTMLTextAreaElement;

interface Moment {
  text: string;
  start: number | null;
  end: number | null;
}
/** What the user has written in a field since the client itself last wrote there. */
interface History {
  past: Moment[];
  future: Moment[];
  now: string;
  /** The kind of writing that goes on; absent where the next piece is a step of its own. */
  kind: string | undefined;
  caret: number | null;
  time: number;
}

const PAUSE_MS = 1000;
const MOST_STEPS = 200;

/** Other inputs, a box to tick or a date, have no caret. */
function fieldOf({ target }: Event): Field | null {
  const isField = target instanceof HTMLInputElement || target instanceof HTMLTextAreaElement;
  return isField && target.selectionStart !== null && !target.readOnly ? target : null;
}

const momentOf = ({ value, selectionStart, selectionEnd }: Field): Moment => ({
  text: value,
  start: selectionStart,
  end: selectionEnd,
});

/**
 * Undoing takes back what was written in this field, and nothing else. The browser has one list of steps for the
 * whole page: it would go on in other fields, one letter at a time where React holds the text, and put pieces of a
 * question that was sent into the next one. So each field has its own, which begins anew when the client writes there;
 * in a form of one thing alone (`data-undo-fills`) that is a step, too: it may have replaced the user's own words.
 */
export function keepUndoInField(): void {
  const histories = new WeakMap<Field, History>();
  const historyOf = (field: Field): History => {
    const known = histories.get(field);
    if (known?.now === field.value) return known;
    const isFilled = known && field.closest('[data-undo-fills]');
    const history: History = {
      past: isFilled ? [...known.past, { text: known.now, start: null, end: null }] : [],
      future: [],
      now: field.value,
      kind: undefined,
      caret: null,
      time: 0,
    };
    histories.set(field, history);
    return history;
  };

  const step = (field: Field, isUndo: boolean) => {
    const history = historyOf(field);
    const [from, to] = isUndo ? [history.past, history.future] : [history.future, history.past];
    const now = momentOf(field);
    // A word that was begun with an input method and dropped has changed nothing.
    let next = from.pop();
    while (next?.text === now.text) next = from.pop();
    if (!next) return;
    to.push(now);
    history.kind = undefined;
    putText(field, next.text, isUndo ? 'historyUndo' : 'historyRedo');
    field.setSelectionRange(next.start ?? next.text.length, next.end ?? next.text.length);
  };

  document.addEventListener('keydown', (event) => {
    const { key, ctrlKey, metaKey, shiftKey, altKey, defaultPrevented } = event;
    const field = fieldOf(event);
    if (!field || defaultPrevented || altKey || ctrlKey === metaKey || isComposing(event)) return;
    const letter = key.toLowerCase();
    if (letter !== 'z' && !(letter === 'y' && ctrlKey)) return;
    event.preventDefault();
    step(field, letter === 'z' && !shiftKey);
  });
  document.addEventListener('compositionstart', (event) => {
    const field = fieldOf(event);
    if (field) historyOf(field).kind = undefined;
  });
  document.addEventListener(
    'beforeinput',
    (event) => {
      const field = fieldOf(event);
      if (!field) return;
      const { inputType, data, timeStamp } = event;
      // From a menu, say.
      if (inputType.startsWith('history')) {
        event.preventDefault();
        step(field, inputType === 'historyUndo');
        return;
      }
      const history = historyOf(field);
      const now = momentOf(field);
      const goesOn =
        history.kind === inputType &&
        (event.isComposing ||
          (now.start === now.end && now.end === history.caret && timeStamp - history.time < PAUSE_MS));
      if (!goesOn) history.past.push(now);
      if (history.past.length > MOST_STEPS) history.past.shift();
      history.future = [];
      const isPiece = event.isComposing || data?.length === 1 || inputType.startsWith('deleteContent');
      history.kind = isPiece ? inputType : undefined;
      history.time = timeStamp;
    },
    true,
  );
  // After React: its owner may have made another text of what was typed.
  document.addEventListener('input', (event) => {
    const field = fieldOf(event);
    const history = field && histories.get(field);
    if (!history) return;
    history.now = field.value;
    history.caret = field.selectionEnd;
  });
}
