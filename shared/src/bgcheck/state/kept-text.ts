import type { StoreApi } from 'zustand';
import { keepEntries } from '@/core/storage/kept-entries';
import { readNote, writeNote } from '@/core/storage/page-stores';
import type { RowChanges } from '../sheet/rows';
import type { Checks } from './types';

const HOME = 'home';
const GUESTS_TEXT = 'sw.checks.guests_text';
interface Kept {
  /** Of the home view, and of the one that takes files. */
  text?: string;
  note?: string;
  /** Of the upload whose number names the entry. */
  rows?: RowChanges;
  chosen?: readonly number[];
}

/**
 * What is typed stays until it has been handed in, whatever screen is looked at meanwhile; gives the way to stop. A guest's
 * companies last as long as the window, also on the way through a sign-in page, and go to whoever has signed in.
 */
export function keepText(
  { getState, setState, subscribe }: StoreApi<Checks>,
  userId: string | undefined,
): () => void {
  const begun = readNote('sessionStorage', GUESTS_TEXT);
  if (begun && !getState().text) setState({ text: begun });
  if (!userId)
    return subscribe(({ text }, before) => {
      if (text !== before.text) writeNote('sessionStorage', GUESTS_TEXT, text.trim() ? text : null);
    });
  writeNote('sessionStorage', GUESTS_TEXT, null);
  return keepEntries<Kept>({
    prefix: `checks_${userId}_`,
    restore: ({ [HOME]: home, ...uploads }) => {
      setState((now) => {
        const [corrections, choices] = [{ ...now.corrections }, { ...now.choices }];
        for (const [id, { rows, chosen }] of Object.entries(uploads)) {
          if (rows) corrections[id] ??= rows;
          if (chosen) choices[id] ??= chosen;
        }
        return { corrections, choices };
      });
      // The page's address may name a company, and somebody may have begun already.
      if (home?.text && !getState().text) setState({ text: home.text });
      if (home?.note && !getState().note) setState({ note: home.note });
    },
    read: (): Record<string, Kept> => {
      const { text, note, corrections, choices } = getState();
      const uploads = Object.keys({ ...corrections, ...choices }).map((id): [string, Kept] => {
        const [rows, chosen] = [corrections[id], choices[id]];
        return [id, { ...(rows && { rows }), ...(chosen && { chosen }) }];
      });
      return {
        ...Object.fromEntries(uploads),
        ...(text.trim() || note.trim() ? { [HOME]: { text, note } } : {}),
      };
    },
    subscribe,
    // Handed in there, the companies would be paid for again from here.
    finished: (name) => {
      if (name !== HOME) return;
      setState({ text: '', note: '' });
      void getState().reload();
    },
    isSending: () => getState().confirmSubmitting,
  });
}
