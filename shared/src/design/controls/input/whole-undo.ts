type Field = HTMLInputElement | HTMLTextAreaElement;

/** What the user has written in a field since the client itself last wrote there. */
interface Writing {
  first: string | null;
  now: string;
  /** How often writing has led back to the first text: so often there is something to undo there. */
  returns: number;
  undone: number;
}

const fieldOf = ({ target }: Event): Field | null =>
  target instanceof HTMLInputElement || target instanceof HTMLTextAreaElement ? target : null;

/**
 * The browser keeps its steps when the client writes a field anew, after sending for example. Undoing them does nothing,
 * but doing them again would put pieces of the old text into the new one: so neither goes back behind that.
 */
export function keepUndoWhole(): void {
  const writings = new WeakMap<Field, Writing>();

  document.addEventListener(
    'beforeinput',
    (event) => {
      const field = fieldOf(event);
      if (!field) return;
      const { value } = field;
      let writing = writings.get(field);
      if (writing?.now !== value) {
        writing = { first: value, now: value, returns: 0, undone: 0 };
        writings.set(field, writing);
      }
      const isAtFirst = value === writing.first && writing.returns === 0;
      const goesTooFar =
        event.inputType === 'historyUndo' ? isAtFirst : event.inputType === 'historyRedo' && !writing.undone;
      if (goesTooFar) event.preventDefault();
    },
    true,
  );
  document.addEventListener(
    'input',
    (event) => {
      const field = fieldOf(event);
      if (!field || !(event instanceof InputEvent)) return;
      const { value } = field;
      const {
        first,
        now: before,
        returns,
        undone,
      } = writings.get(field) ?? { first: null, now: '', returns: 0, undone: 0 };
      const isUndo = event.inputType === 'historyUndo';
      const isRedo = event.inputType === 'historyRedo';
      const leaves = isUndo && before === first && returns > 0;
      const isBack = !isUndo && value === first && !event.isComposing;
      writings.set(field, {
        first,
        now: value,
        returns: returns + Number(isBack) - Number(leaves),
        undone: isUndo ? undone + 1 : isRedo ? undone - 1 : 0,
      });
    },
    true,
  );
}
