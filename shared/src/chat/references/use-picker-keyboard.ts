import { useEffect, useEffectEvent, useRef, type RefObject } from 'react';
import { useDropdownKeyboard } from '@/design/controls/dropdown';
import type { SlashEntry } from './slash-entries';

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
/** The row that was active before the rows changed. */
interface ActiveRow {
  uid: string;
  row: number;
}

/** Returns the row that Enter picks first: the first file that is not referenced yet; -1 for none. */
function getFirstRow({ entries, referencedRows, query }: Picker): number {
  if (referencedRows < entries.length) return referencedRows;
  // A search without new matches has no active row: Enter would remove a referenced file.
  return entries.length > 0 && !query ? 0 : -1;
}

/** Returns the active row after the rows have changed: that of the same file, else the first one. */
function followActiveFile(picker: Picker, active: ActiveRow): number {
  const { entries, referencedRows } = picker;
  const row = entries.findIndex(({ uid }) => uid === active.uid);
  if (row >= referencedRows) return row;
  // The file was picked: it has moved up to the referenced ones, and the file after it is next.
  if (row >= 0 && row < active.row) return Math.min(active.row + 1, entries.length - 1);
  return getFirstRow(picker);
}

/** Controls the file picker by keyboard. */
export function usePickerKeyboard(picker: Picker) {
  const { open, query, entries, loading, list, onPick, onClose } = picker;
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
  const pickAwaited = useEffectEvent(() => {
    if (open && awaitedQuery.current && awaitedQuery.current === query) pick(getFirstRow(picker));
    awaitedQuery.current = '';
  });
  useEffect(() => {
    if (!loading) pickAwaited();
  }, [loading]);

  const dropdown = useDropdownKeyboard({
    open,
    optionCount: entries.length,
    onOpenChange: onClose,
    onCommit: pressEnter,
    listRef: list,
  });
  const { activeIndex, setActiveIndex } = dropdown;
  const lastActive = useRef<ActiveRow>({ uid: '', row: -1 });
  const updateActiveRow = useEffectEvent(() => setActiveIndex(followActiveFile(picker, lastActive.current)));
  useEffect(() => {
    if (open) updateActiveRow();
  }, [open, entries]);
  useEffect(() => {
    const uid = entries[activeIndex]?.uid;
    if (uid) lastActive.current = { uid, row: activeIndex };
  }, [activeIndex, entries]);
  return { ...dropdown, pressEnter };
}
