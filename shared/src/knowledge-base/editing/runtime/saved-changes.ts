import { getKnowledgeBaseVersions } from '../../api/client';
import { readUtc } from '@/platform/time';
import type { KbRevision } from '../../api/records';
import type { EditJournal } from '../journal/journal';
import { eventOf } from '../journal/read-event';
import type { SendTicket } from '../request/send-ticket';
import { isPageOf, type EditRole } from '../roles';

/** The revisions of the knowledge base tell what the assistant has saved in a conversation that can no longer be read. */

const timeOf = (value: string | number | null | undefined): number => readUtc(value)?.getTime() ?? NaN;

/** The number of the newest revision; null if it is unknown. */
export async function readNewestRevision(): Promise<number | null> {
  const response = await getKnowledgeBaseVersions(1);
  return response.success ? (response.data.items[0]?.seq ?? 0) : null;
}

/**
 * The numbers of the revisions in which the assistant has changed the role's pages, before the conversation of the journal. Empty
 * if they cannot be read.
 */
export async function readSavedChanges(role: EditRole, { records: [first] }: EditJournal): Promise<number[]> {
  const response = await getKnowledgeBaseVersions();
  const end = first ? timeOf(eventOf(first).time) : Infinity;
  const isSaved = ({ kind, createdAt, items }: KbRevision) =>
    kind === 'file_update' && timeOf(createdAt) < end && items?.some(({ path }) => isPageOf(role, path));
  return response.success ? response.data.items.filter(isSaved).map(({ seq }) => seq ?? 0) : [];
}

/**
 * Returns the requests that were carried out, of those whose conversations have ended. If there are fewer changes than requests
 * that may have caused them, none of these counts.
 */
export function carriedOut(tickets: readonly SendTicket[], changes: readonly number[]): SendTicket[] {
  const countChangesSince = ({ state, revision }: SendTicket) =>
    state === 'stale' || typeof revision !== 'number' ? 0 : changes.filter((seq) => seq > revision).length;
  const counts = tickets.map(countChangesSince);
  return tickets.filter((_, index) => {
    const count = counts[index] ?? 0;
    const countOfLaterRequests = Math.max(0, ...counts.filter((other) => other < count));
    const possibleCauses = counts.filter((other) => other === count).length;
    return count - countOfLaterRequests >= possibleCauses;
  });
}
