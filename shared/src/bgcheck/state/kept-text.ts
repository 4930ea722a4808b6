import type { StoreApi } from 'zustand';
import { fieldsMerger, textMerger } from '@/core/storage/merge-drafts';
import { persistDrafts, type DraftMerger } from '@/core/storage/persist-drafts';
import { readItemSync, writeItemSync } from '@/core/storage/page-stores';
import { showGlobalToast } from '@/design/theme';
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
  removed?: readonly number[];
}

const textsOf = ({ text = '', note = '' }: Kept = {}) => ({ text, note });
/** Two windows may hold different texts. Of an upload, the last change counts. */
const merger: DraftMerger<Kept> = {
  contains: (there, own) => own.text !== undefined && fieldsMerger.contains(textsOf(there), textsOf(own)),
  replace: (there, before, now) =>
    there.text === undefined
      ? (now ?? there)
      : fieldsMerger.replace(textsOf(there), textsOf(before), textsOf(now)),
};

function changed<Value>(
  all: Readonly<Record<string, Value>>,
  name: string,
  value: Value | undefined,
): Readonly<Record<string, Value>> {
  const { [name]: _, ...others } = all;
  return value === undefined ? others : { ...others, [name]: value };
}

/**
 * What is typed stays until it has been handed in, whatever screen is looked at meanwhile; gives the way to stop. A guest's
 * companies last as long as the window, also on the way through a sign-in page, and go to whoever has signed in.
 */
export function keepText(
  { getState, setState, subscribe }: StoreApi<Checks>,
  userId: string | undefined,
): () => void {
  const begun = readItemSync('sessionStorage', GUESTS_TEXT);
  if (begun && !getState().text) setState({ text: begun });
  if (!userId)
    return subscribe(({ text }, before) => {
      if (text !== before.text) writeItemSync('sessionStorage', GUESTS_TEXT, text.trim() ? text : null);
    });
  writeItemSync('sessionStorage', GUESTS_TEXT, null);
  return persistDrafts<Kept>({
    prefix: `checks_${userId}_`,
    restore: ({ [HOME]: home, ...uploads }) => {
      setState((now) => {
        const corrections = { ...now.corrections };
        const choices = { ...now.choices };
        const removed = { ...now.removed };
        for (const [id, kept] of Object.entries(uploads)) {
          if (kept.rows) corrections[id] ??= kept.rows;
          if (kept.chosen) choices[id] ??= kept.chosen;
          if (kept.removed) removed[id] ??= kept.removed;
        }
        return { corrections, choices, removed };
      });
      // The page's address may name a company, and the user may have begun to type.
      if (home?.text) setState({ text: textMerger.replace(home.text, undefined, getState().text) ?? '' });
      if (home?.note && !getState().note) setState({ note: home.note });
      // The records, which tell whether it was handed in, may have come before.
      void getState().settleHandedIn();
    },
    read: (): Record<string, Kept> => {
      const { text, note, corrections, choices, removed } = getState();
      const uploads = Object.keys({ ...corrections, ...choices, ...removed }).map((id): [string, Kept] => {
        const [rows, chosen, gone] = [corrections[id], choices[id], removed[id]];
        return [id, { ...(rows && { rows }), ...(chosen && { chosen }), ...(gone && { removed: gone }) }];
      });
      return {
        ...Object.fromEntries(uploads),
        ...(text.trim() || note.trim() ? { [HOME]: { text, note } } : {}),
      };
    },
    subscribe,
    merger,
    onRemoteChange(name, kept) {
      const { text, note, corrections, choices, removed, confirmation, confirmSubmitting } = getState();
      if (name !== HOME)
        return setState({
          corrections: changed(corrections, name, kept?.rows),
          choices: changed(choices, name, kept?.chosen),
          removed: changed(removed, name, kept?.removed),
        });
      // What another window begins is not shown here, only how the same text goes on.
      if (!text && !note) return;
      if (kept) return setState({ text: kept.text ?? '', note: kept.note ?? '' });
      // Submitted there, the companies would be paid for again from here.
      const isAsked = confirmation?.source === 'info' && !confirmation.isAgain && !confirmSubmitting;
      setState({ text: '', note: '', ...(isAsked && { confirmation: null }) });
      if (isAsked) showGlobalToast('这些公司刚在另一个窗口处理过，请核对背调记录', 'warning');
      void getState().reload();
    },
    isSending: () => getState().confirmSubmitting,
  }).stop;
}
