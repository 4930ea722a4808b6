import type { StoreApi } from 'zustand';
import { createListMerger, textMerger } from '@/core/storage/merge-drafts';
import { persistDrafts, type DraftMerger } from '@/core/storage/persist-drafts';
import { readItemSync, writeItemSync } from '@/core/storage/page-stores';
import type { RowChanges } from '../sheet/rows';
import { onStarted } from './announce-started';
import type { Checks } from './types';

const GUEST_TEXT_KEY = 'sw.checks.guests_text';

/** The name of the draft with the typed text. All other drafts are changes to an uploaded table, named after its id. */
const TYPED = 'home';
/** The typed companies and the note for the check. */
interface TypedInput {
  text: string;
  note: string;
}
/** The user's changes to an uploaded table: corrected, selected and removed rows. */
interface TableInput {
  rows?: RowChanges;
  chosen?: readonly number[];
  removed?: readonly number[];
}
/** Stored on the device, so fields keep their names. */
type StoredInput = Partial<TypedInput> & TableInput;

/** Each line is a company, which another window may have submitted. */
const linesMerger = createListMerger<Record<keyof TypedInput, readonly string[]>>();
const linesOf = ({ text = '', note = '' }: StoredInput = {}) => ({
  text: text ? text.split('\n') : [],
  note: note ? note.split('\n') : [],
});
/** Merges the texts typed in two windows. Of changes to a table, the last one wins. */
const merger: DraftMerger<StoredInput> = {
  contains: (stored, own) => own.text !== undefined && linesMerger.contains(linesOf(stored), linesOf(own)),
  replace(stored, before, own) {
    if (stored.text === undefined) return own ?? stored;
    const lines = linesMerger.replace(linesOf(stored), linesOf(before), linesOf(own));
    return lines && { text: lines.text.join('\n'), note: lines.note.join('\n') };
  },
};

function withEntry<Value>(
  all: Readonly<Record<string, Value>>,
  name: string,
  value: Value | undefined,
): Readonly<Record<string, Value>> {
  const { [name]: _, ...others } = all;
  return value === undefined ? others : { ...others, [name]: value };
}

/**
 * Persists the user's input until it is submitted. Returns a function that stops it. A guest's text is stored for the session
 * of the window and restored after signing in.
 */
export function persistInput(
  { getState, setState, subscribe }: StoreApi<Checks>,
  userId: string | undefined,
): () => void {
  const guestText = readItemSync('sessionStorage', GUEST_TEXT_KEY);
  if (guestText && !getState().text) setState({ text: guestText });
  if (!userId)
    return subscribe(({ text }, before) => {
      if (text !== before.text) writeItemSync('sessionStorage', GUEST_TEXT_KEY, text.trim() ? text : null);
    });
  writeItemSync('sessionStorage', GUEST_TEXT_KEY, null);
  const handleStarted = (names: ReadonlySet<string>) => {
    getState().removeStarted(names);
    drafts.write();
  };
  const drafts = persistDrafts<StoredInput>({
    prefix: `checks_${userId}_`,
    restore: ({ [TYPED]: typed, ...tables }) => {
      setState((now) => {
        const corrections = { ...now.corrections };
        const choices = { ...now.choices };
        const removed = { ...now.removed };
        for (const [id, stored] of Object.entries(tables)) {
          if (stored.rows) corrections[id] ??= stored.rows;
          if (stored.chosen) choices[id] ??= stored.chosen;
          if (stored.removed) removed[id] ??= stored.removed;
        }
        return { corrections, choices, removed };
      });
      // The address may contain a company, and the user may already be typing, so the texts are merged.
      if (typed?.text) setState({ text: textMerger.replace(typed.text, undefined, getState().text) ?? '' });
      if (typed?.note && !getState().note) setState({ note: typed.note });
      // The records may have been loaded before the text; checks again whether it was already submitted.
      void getState().removeStartedText();
    },
    read: (): Record<string, StoredInput> => {
      const { text, note, corrections, choices, removed } = getState();
      const tables = Object.keys({ ...corrections, ...choices, ...removed }).map(
        (id): [string, TableInput] => {
          const [rows, chosen, removedRows] = [corrections[id], choices[id], removed[id]];
          return [
            id,
            {
              ...(rows && { rows }),
              ...(chosen && { chosen }),
              ...(removedRows && { removed: removedRows }),
            },
          ];
        },
      );
      return {
        ...Object.fromEntries(tables),
        ...(text.trim() || note.trim() ? { [TYPED]: { text, note } } : {}),
      };
    },
    // Also after the user has left, until a running submission has ended.
    subscribe(onChange) {
      const stops = [subscribe(onChange), onStarted(handleStarted)];
      return () => stops.forEach((stop) => stop());
    },
    merger,
    onRemoteChange(name, stored) {
      const { text, note, corrections, choices, removed } = getState();
      if (name !== TYPED)
        return setState({
          corrections: withEntry(corrections, name, stored?.rows),
          choices: withEntry(choices, name, stored?.chosen),
          removed: withEntry(removed, name, stored?.removed),
        });
      // Only follows text that this window also contains; new text from another window is ignored.
      if (!text && !note) return;
      setState({ text: stored?.text ?? '', note: stored?.note ?? '' });
    },
    isSending: () => getState().confirmSubmitting,
  });
  return drafts.stop;
}
