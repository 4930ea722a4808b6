import { getKnowledgeBaseVersions } from '../../api/client';
import { readUtc } from '@/platform/time';
import type { EditJournal } from '../journal/journal';
import type { SendTicket } from '../request/send-ticket';
import { isPageOf, type EditRole } from '../roles';

/** The revisions of the knowledge base tell what the assistant has saved in a conversation that can no longer be read. */

const timeOf = (value: string | number | null | undefined): number => readUtc(value)?.getTime() ?? NaN;

/** The number of the newest revision; null if it is unknown. */
export async function readNewestRevision(): Promise<number | null> {
  const response = await getKnowledgeBaseVersions(1);
  return response.success ? (response.data.items[0]?.seq ?? 0) : null;
}

/** A revision in which the assistant has changed the role's pages, or in which the user has restored an earlier version. */
export interface PageChange {
  seq: number;
  isRestored: boolean;
}

/** Returns the changes from before the journal's conversation began, newest first; none if they cannot be read. */
export async function readPageChanges(
  role: EditRole,
  { entries: [first] }: EditJournal,
): Promise<PageChange[]> {
  const response = await getKnowledgeBaseVersions();
  const end = first ? timeOf(first.time) : Infinity;
  if (!response.success) return [];
  return response.data.items.flatMap(({ seq, kind, createdAt, items }) => {
    const isRestored = kind === 'file_restore' || kind === 'kb_restore';
    const isChange = isRestored || kind === 'file_update';
    const isIncluded = timeOf(createdAt) < end && items?.some(({ path }) => isPageOf(role, path));
    return isChange && isIncluded ? { seq: seq ?? 0, isRestored } : [];
  });
}

/**
 * How many changes were saved after the request was sent. None if the user restored a page first: the assistant can then only
 * save in a new conversation.
 */
function countSavedSince(changes: readonly PageChange[], { state, revision }: SendTicket): number {
  if (state === 'stale' || typeof revision !== 'number') return 0;
  const since = changes.filter(({ seq }) => seq > revision);
  const oldest = since.at(-1);
  return oldest?.isRestored ? 0 : since.filter(({ isRestored }) => !isRestored).length;
}

/**
 * Returns the requests that were carried out, of those whose conversations have ended. Each has saved one change. If several were
 * sent before the next change and fewer changes followed, nothing tells which ones were carried out, so none of them counts.
 */
export function carriedOut(tickets: readonly SendTicket[], changes: readonly PageChange[]): SendTicket[] {
  const savedSince = (ticket: SendTicket) => countSavedSince(changes, ticket);
  // Requests with the same count were sent before the same change, those with a lower one later.
  const counts = [...new Set(tickets.map(savedSince))].toSorted((a, b) => a - b);
  return counts.flatMap((saved, index) => {
    const sentTogether = tickets.filter((ticket) => savedSince(ticket) === saved);
    const savedBeforeNextRequest = saved - (counts[index - 1] ?? 0);
    return savedBeforeNextRequest >= sentTogether.length ? sentTogether : [];
  });
}
