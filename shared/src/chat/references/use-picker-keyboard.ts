import { useEffect, useEffectEvent, useRef, type RefObject } from 'react';
import { useDropdownKeyboard } from '@/design/controls/dropdown';
import type { SlashEntry } from './slash-entries';

/** Returns the row that Enter picks first: the first file that is not referenced yet; -1 for none. */
function getFirstIndex(entryCount: number, referencedRows: number, query: string): number {
  if (referencedRows < entryCount) return referencedRows;
  // A search without new matches has no active row: Enter would remove a referenced file.
  return entryCount > 0 && !query ? 0 : -1;
}

interface Picker {
  open: boolean;
  query: string;
  /** The referenced files are the first `referencedRows` rows. */
  entries: readonly SlashEntry[];
  referencedRows: number;
  loading: boolean;
  list: RefObject<HTMLDivElement | null>;
  onPick: (entry: SlashEntry) => void;
  onClose: () => void;
}

/**
 * Controls the file picker by keyboard. The active row stays with its file when the rows change. A picked file moves up to
 * the referenced ones; the file after it then becomes active.
 */
export function usePickerKeyboard(picker: Picker) {
  const { open, query, entries, referencedRows, loading, list, onPick, onClose } = picker;
  const pick = (row: number) => {
    const entry = entries[row];
    if (entry) onPick(entry);
  };
  /** The search for which Enter was pressed while it was loading: the visible files are still the old results. */
  const awaitedQuery = useRef('');
  const pressEnter = (row: number) => {
    if (loading) awaitedQuery.current = query;
    else pick(row);
  };
  const dropdown = useDropdownKeyboard({
    open,
    optionCount: entries.length,
    onOpenChange: onClose,
    onCommit: pressEnter,
    listRef: list,
  });
  const { activeIndex, setActiveIndex } = dropdown;

  const firstIndex = getFirstIndex(entries.length, referencedRows, query);
  const pickFirstIfAwaited = useEffectEvent(() => {
    if (awaitedQuery.current && awaitedQuery.current === query) pick(firstIndex);
    awaitedQuery.current = '';
  });
  useEffect(() => {
    if (!loading) pickFirstIfAwaited();
  }, [loading]);

  const lastActive = useRef({ uid: '', index: -1 });
  useEffect(() => {
    if (!open) return;
    const { uid: lastUid, index: lastIndex } = lastActive.current;
    const index = entries.findIndex(({ uid }) => uid === lastUid);
    const wasPicked = index >= 0 && index < referencedRows && lastIndex > index;
    if (wasPicked) setActiveIndex(Math.min(lastIndex + 1, entries.length - 1));
    else setActiveIndex(index >= referencedRows ? index : firstIndex);
  }, [open, entries, firstIndex, referencedRows, setActiveIndex]);
  useEffect(() => {
    const uid = entries[activeIndex]?.uid;
    if (uid) lastActive.current = { uid, index: activeIndex };
  }, [activeIndex, entries]);
  return { ...dropdown, pressEnter };
}
