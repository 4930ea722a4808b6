import { useEffect, useState } from 'react';
import { useHistoryState } from '@/routing/use-history-state';
import type { RecordsEntry } from '../../workbench-url';
import { isEmptyEntry, toFilter, type EmailRecordsFilterState } from './filter';

/** What the list of sent mails shows. */
export interface RecordsView {
  /** The props to which the view has been adjusted. */
  entry: RecordsEntry;
  agentsKey: string;
  filter: EmailRecordsFilterState;
  /** Text of the search field; applied to the filter after a delay. */
  searchText: string;
  page: number;
  /** Mails on earlier pages that have left the unread list, because the user has read them. */
  removedCount: number;
  selectedRecordId: number | null;
  /** The mail to scroll to; "first unread" is resolved when the list has loaded. */
  focusRecordId: number | 'first unread' | null;
}

function createView(entry: RecordsEntry, agentsKey: string): RecordsView {
  const filter = toFilter(entry);
  return {
    entry,
    agentsKey,
    filter,
    searchText: filter.q,
    page: 1,
    removedCount: 0,
    selectedRecordId: entry.recordId,
    focusRecordId: entry.recordId,
  };
}

/** Adjusts the view to changed props. */
function adjustView(view: RecordsView, entry: RecordsEntry, agentsKey: string): RecordsView {
  if (view.entry !== entry && !isEmptyEntry(entry)) return createView(entry, agentsKey);
  if (view.agentsKey === agentsKey) return { ...view, entry };
  // A certain mail may be missing from the new assistants' list; "first unread" applies to any list.
  const focusRecordId = view.focusRecordId === 'first unread' ? view.focusRecordId : null;
  return { ...view, entry, agentsKey, page: 1, selectedRecordId: null, focusRecordId };
}

/** Holds the view and adjusts it to changed props. Restores the selected mail after a reload. */
export function useRecordsView(entry: RecordsEntry, agentsKey: string) {
  // Phones may reload the page when the user returns from a mail app.
  const historyState = useHistoryState<{ recordId: number }>('sent mail');
  const [state, setView] = useState(() => {
    const view = createView(entry, agentsKey);
    return { ...view, selectedRecordId: view.selectedRecordId ?? historyState.read()?.recordId ?? null };
  });
  const hasNewProps = state.entry !== entry || state.agentsKey !== agentsKey;
  const view = hasNewProps ? adjustView(state, entry, agentsKey) : state;
  if (hasNewProps) setView(view);
  const { selectedRecordId } = view;
  useEffect(() => {
    if (selectedRecordId === null) return;
    historyState.write({ recordId: selectedRecordId });
    return () => historyState.write(undefined);
  }, [historyState, selectedRecordId]);
  return [view, setView] as const;
}
