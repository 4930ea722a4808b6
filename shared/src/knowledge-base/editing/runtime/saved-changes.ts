import { getKnowledgeBaseVersions } from '../../api/client';
import { readUtc } from '@/platform/time';
import type { EditJournal } from '../journal/journal';
import type { SendTicket } from '../request/send-ticket';
import { isPageOf, type EditRole } from '../roles';

/**
 * Finds out which requests of an ended conversation were carried out. The service has deleted the conversation, but it keeps the
 * revisions of the knowledge base, and each request that was carried out has saved one.
 */

const timeOf = (value: string | number | null | undefined): number => readUtc(value)?.getTime() ?? NaN;

/** The number of the newest revision; null if it is unknown. */
export async function readNewestRevision(): Promise<number | null> {
  const response = await getKnowledgeBaseVersions(1);
  return response.success ? (response.data.items[0]?.seq ?? 0) : null;
}

/** A revision in which the assistant has changed the role's pages, or in which the user has restored an earlier version. */
export interface PageChange {
  revision: number;
  isRestored: boolean;
}

/**
 * Returns the changes of earlier conversations, oldest first: those from before the first entry of the current one. Returns none if
 * they cannot be read, or if that entry is not loaded.
 */
export async function readPageChanges(role: EditRole, current: EditJournal): Promise<PageChange[]> {
  if (current.hasMore) return [];
  const response = await getKnowledgeBaseVersions();
  const [firstEntry] = current.entries;
  const currentStart = firstEntry ? timeOf(firstEntry.time) : Infinity;
  if (!response.success) return [];
  return response.data.items.toReversed().flatMap(({ seq, kind, createdAt, items }) => {
    const isRestored = kind === 'file_restore' || kind === 'kb_restore';
    const isChange = isRestored || kind === 'file_update';
    const isEarlier = timeOf(createdAt) < currentStart;
    const concernsRole = items?.some(({ path }) => isPageOf(role, path));
    return isChange && isEarlier && concernsRole ? { revision: seq ?? 0, isRestored } : [];
  });
}

/**
 * Returns the requests that were carried out. Example, in order of time: request A, a change, requests B and C, a change. A was
 * carried out; nothing tells whether the second change is B's or C's, so neither counts.
 */
export function carriedOut(tickets: readonly SendTicket[], changes: readonly PageChange[]): SendTicket[] {
  const candidates = tickets.filter(
    ({ state, revision }) => state !== 'stale' && typeof revision === 'number',
  );
  const countChangesBefore = (ticket: SendTicket) =>
    changes.filter(({ revision }) => revision <= ticket.revision!).length;
  // Requests with the same number of changes before them, such as B and C, are a group. Their own changes start at that index.
  const starts = [...new Set(candidates.map(countChangesBefore))].toSorted((a, b) => a - b);
  return starts.flatMap((start, index) => {
    const group = candidates.filter((ticket) => countChangesBefore(ticket) === start);
    const changesUntilNextGroup = changes.slice(start, starts[index + 1]);
    // Once the user has restored a page, the service saves changes only in a new conversation.
    const restoreIndex = changesUntilNextGroup.findIndex(({ isRestored }) => isRestored);
    const savedCount = restoreIndex === -1 ? changesUntilNextGroup.length : restoreIndex;
    // Each request that was carried out has saved one change.
    return savedCount >= group.length ? group : [];
  });
}
