import { readWithRetries } from '@/core/http/lost-response';
import { getOutreachPoolMemberDetail } from '../../calls/members';
import type { OutreachPoolMember } from '../../model/member';
import { settleDrafts } from '../drafts/settle-drafts';
import { memberSelectionKey, poolMemberKey } from '../model/member-key';
import { withDecisions, type ListFreeze } from './list-freeze';
import type { Board } from './state';

/**
 * A company whose mails were decided on another device often leaves the list. Reads those that the user has edited: he has to
 * know, and must not go on editing. One that cannot be read now is read after the next load.
 */
export async function updateMissingCompanies(
  { store, getProps }: Pick<Board, 'store' | 'getProps'>,
  freeze: ListFreeze,
  listed: readonly OutreachPoolMember[],
  readSinceListed: Set<string>,
): Promise<void> {
  const { readDrafts } = getProps();
  const edited = Object.values(readDrafts?.().plans ?? {}).flatMap((drafts) =>
    Object.values(drafts).flatMap(({ company }) => (company ? poolMemberKey(...company) : [])),
  );
  const listedKeys = new Set(listed.map((member) => memberSelectionKey(member)));
  for (const key of listedKeys) readSinceListed.delete(key);
  const missing = [...new Set([...edited, freeze.getInteraction().editedKey ?? ''])].filter(
    (key) => key && !listedKeys.has(key) && !readSinceListed.has(key),
  );
  await Promise.all(
    missing.map(async (key) => {
      const [agentId = 0, companyId = 0] = key.split(':').map(Number);
      const response = await readWithRetries(() => getOutreachPoolMemberDetail(agentId, companyId));
      if (response.error !== undefined) return;
      readSinceListed.add(key);
      const latest = response.data;
      store.setState(({ data }) => ({
        data: data && {
          ...data,
          members: data.members.map((member) =>
            memberSelectionKey(member) === key ? withDecisions(member, latest) : member,
          ),
        },
      }));
      const drafts = readDrafts?.();
      if (drafts) settleDrafts(drafts, latest.plan);
    }),
  );
}
