import { getKnowledgeBaseVersions } from '../../api/client';
import { readUtc } from '@/platform/time';
import type { EditJournal } from '../journal/journal';
import { eventOf } from '../journal/read-event';
import { isPageOf, type EditRole } from '../roles';

/** The revisions of the knowledge base tell what the assistant has saved in a conversation that can no longer be read. */

const timeOf = (value: string | number | null | undefined): number => readUtc(value)?.getTime() ?? NaN;

/** The number of the newest revision; null if it is unknown. */
export async function readNewestRevision(): Promise<number | null> {
  const response = await getKnowledgeBaseVersions(1);
  return response.success ? (response.data.items[0]?.seq ?? 0) : null;
}

/**
 * Whether the assistant has changed the role's pages after this revision, in an earlier conversation than that of the journal.
 * False if that is unknown.
 */
export async function hasSavedAfter(
  revision: number | null | undefined,
  role: EditRole,
  { records: [first] }: EditJournal,
): Promise<boolean> {
  if (typeof revision !== 'number') return false;
  const response = await getKnowledgeBaseVersions();
  const revisions = response.success ? response.data.items : [];
  const end = first ? timeOf(eventOf(first).time) : Infinity;
  return revisions.some(
    ({ seq, kind, createdAt, items }) =>
      (seq ?? 0) > revision &&
      kind === 'file_update' &&
      timeOf(createdAt) < end &&
      items?.some(({ path }) => isPageOf(role, path)) === true,
  );
}
