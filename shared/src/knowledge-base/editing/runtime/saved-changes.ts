import { getKnowledgeBaseVersions } from '../../api/client';
import { readUtc } from '@/platform/time';
import type { EditJournal } from '../journal/journal';
import type { SendTicket } from '../request/send-ticket';
import { isPageOf, type EditRole } from '../roles';

/**
 * Finds out which requests were carried out in a conversation that has ended. The service does not keep the conversation, but the
 * revisions of the knowledge base: each request that was carried out has saved one.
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

/** Returns the changes from before the journal's conversation began, oldest first; none if they cannot be read. */
export async function readPageChanges(
  role: EditRole,
  { entries: [first] }: EditJournal,
): Promise<PageChange[]> {
  const response = await getKnowledgeBaseVersions();
  const end = first ? timeOf(first.time) : Infinity;
  if (!response.success) return [];
  return response.data.items.toReversed().flatMap(({ seq, kind, createdAt, items }) => {
    const isRestored = kind === 'file_restore' || kind === 'kb_restore';
    const isChange = isRestored || kind === 'file_update';
    const isIncluded = timeOf(createdAt) < end && items?.some(({ path }) => isPageOf(role, path));
    return isChange && isIncluded ? { revision: seq ?? 0, isRestored } : [];
  });
}

/**
 * Returns the requests that were carried out. Example, in order of time: request A, a change, requests B and C, a change. A was
 * carried out; nothing tells whether the second change is B's or C's, so neither counts.
 */
export function carriedOut(tickets: readonly SendTicket[], changes: readonly PageChange[]): SendTicket[] {
  const saved = changes.filter(({ isRestored }) => !isRestored);
  const sent = tickets.flatMap((ticket) => {
    const { state, revision } = ticket;
    if (state === 'stale' || typeof revision !== 'number') return [];
    const next = changes.find((change) => change.revision > revision);
    // Once the user has restored a page, the service saves changes only in a new conversation.
    return next && !next.isRestored ? { ticket, changeIndex: saved.indexOf(next) } : [];
  });
  // Requests with the same next change were sent together. They were all carried out if each can have saved a change.
  const changeIndexes = [...new Set(sent.map(({ changeIndex }) => changeIndex))].toSorted((a, b) => a - b);
  return changeIndexes.flatMap((first, group) => {
    const sentTogether = sent.filter(({ changeIndex }) => changeIndex === first);
    const changeCount = (changeIndexes[group + 1] ?? saved.length) - first;
    return changeCount >= sentTogether.length ? sentTogether.map(({ ticket }) => ticket) : [];
  });
}
