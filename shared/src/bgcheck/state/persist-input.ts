import type { StoreApi } from 'zustand';
import { createListMerger, textMerger } from '@/core/storage/merge-drafts';
import { persistDrafts, type DraftMerger } from '@/core/storage/persist-drafts';
import { readItemSync, writeItemSync } from '@/core/storage/page-stores';
import { openSheet, type SheetEdits } from '../sheet/rows';
import { onStarted } from './announce-started';
import type { Checks } from './types';

const GUEST_TEXT_KEY = 'sw.checks.guests_text';

/** The typed companies and the note for the check. Stored on the device, so fields keep their names. */
interface TypedInput {
  text: string;
  note: string;
}
/** The name of the draft with the typed input. All others hold the edits to an uploaded table and are named after its id. */
const TYPED = 'home';
type StoredInput = Partial<TypedInput> & SheetEdits;
const isTyped = ({ text }: StoredInput): boolean => text !== undefined;

const linesOf = ({ text = '', note = '' }: StoredInput = {}) => ({
  text: text ? text.split('\n') : [],
  note: note ? note.split('\n') : [],
});
/** Merges line by line: each line is a company, which another window may have submitted. */
const linesMerger = createListMerger<ReturnType<typeof linesOf>>();
/** Merges the texts typed in two windows. Of the edits to a table, the last ones win. */
const merger: DraftMerger<StoredInput> = {
  contains: (stored, current) => isTyped(current) && linesMerger.contains(linesOf(stored), linesOf(current)),
  replace(stored, lastWritten, current) {
    if (!isTyped(stored)) return current ?? stored;
    const lines = linesMerger.replace(linesOf(stored), linesOf(lastWritten), linesOf(current));
    return lines && { text: lines.text.join('\n'), note: lines.note.join('\n') };
  },
};

/**
 * Persists the input until it is submitted. Returns a function that stops it. A guest's text is stored for the session of the
 * window and restored after signing in.
 */
export function persistInput(store: StoreApi<Checks>, userId: string | undefined): () => void {
  const guestText = readItemSync('sessionStorage', GUEST_TEXT_KEY);
  if (guestText && !store.getState().text) store.setState({ text: guestText });
  if (!userId) return persistGuestText(store);
  writeItemSync('sessionStorage', GUEST_TEXT_KEY, null);
  return persistUserInput(store, userId);
}

const persistGuestText = ({ subscribe }: StoreApi<Checks>): (() => void) =>
  subscribe(({ text }, before) => {
    if (text !== before.text) writeItemSync('sessionStorage', GUEST_TEXT_KEY, text.trim() ? text : null);
  });

/** Shows what another window has changed in a table that is open here too. Otherwise rows deselected there would be charged. */
function followEdits({ getState, setState }: StoreApi<Checks>, id: string, edits: SheetEdits): void {
  const { sheet, sheetEdits, confirmation, confirmSubmitting } = getState();
  setState({ sheetEdits: { ...sheetEdits, [id]: edits } });
  if (sheet?.upload.upload_id !== id) return;
  const { upload, rows, selected } = sheet;
  setState({ sheet: openSheet({ ...upload, rows: [...rows] }, { chosen: [...selected], ...edits }, 0) });
  if (confirmation?.kind === 'sheet' && !confirmSubmitting) setState({ confirmation: null });
}

function persistUserInput(store: StoreApi<Checks>, userId: string): () => void {
  const { getState, setState, subscribe } = store;
  const drafts = persistDrafts<StoredInput>({
    prefix: `checks_${userId}_`,
    restore({ [TYPED]: typed, ...tables }) {
      const sheetEdits = { ...getState().sheetEdits };
      for (const [id, edits] of Object.entries(tables)) sheetEdits[id] = { ...edits, ...sheetEdits[id] };
      setState({ sheetEdits });
      // The address may contain a company, and the user may already be typing, so the texts are merged.
      if (typed?.text) setState({ text: textMerger.replace(typed.text, undefined, getState().text) ?? '' });
      if (typed?.note && !getState().note) setState({ note: typed.note });
      // The records may have been loaded before the text; checks again whether it was already submitted.
      void getState().findStarted();
    },
    read(): Record<string, StoredInput> {
      const { text, note, sheetEdits } = getState();
      return { ...sheetEdits, ...(text.trim() || note.trim() ? { [TYPED]: { text, note } } : {}) };
    },
    subscribe(onChange) {
      const stopFollowing = onStarted((names) => {
        getState().removeStarted(names);
        drafts.write();
      });
      const stops = [subscribe(onChange), stopFollowing];
      return () => stops.forEach((stop) => stop());
    },
    merger,
    onRemoteChange(name, stored) {
      if (name !== TYPED) return followEdits(store, name, stored ?? {});
      const { text, note } = getState();
      // An empty page stays empty, whatever is typed in another window.
      if (!text && !note) return;
      setState({ text: stored?.text ?? '', note: stored?.note ?? '' });
    },
    // If the user leaves during a submission, its companies are still removed when their checks start.
    isSending: () => getState().confirmSubmitting,
  });
  return drafts.stop;
}
