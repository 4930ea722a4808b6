import { getKnowledgeBaseVersions } from '../../api/client';
import { isPageOf, type EditRole } from '../roles';

/** The revisions of the knowledge base tell what the assistant has saved in a conversation that can no longer be read. */

/** The number of the newest revision; null if it is unknown. */
export async function readNewestRevision(): Promise<number | null> {
  const response = await getKnowledgeBaseVersions(1);
  return response.success ? (response.data.items[0]?.seq ?? 0) : null;
}

/** Whether the assistant has changed the role's pages after this revision. False if that is unknown. */
export async function hasSavedAfter(role: EditRole, revision: number | null = null): Promise<boolean> {
  if (revision === null) return false;
  const response = await getKnowledgeBaseVersions();
  const revisions = response.success ? response.data.items : [];
  return revisions.some(
    ({ seq, kind, items }) =>
      (seq ?? 0) > revision &&
      kind === 'file_update' &&
      items?.some(({ path }) => isPageOf(role, path)) === true,
  );
}
