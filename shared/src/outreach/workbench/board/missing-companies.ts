import { readWithRetries } from '@/core/http/lost-response';
import { getOutreachPoolMemberDetail } from '../../calls/members';
import type { OutreachPoolMember } from '../../model/member';
import { settleDrafts } from '../drafts/settle-drafts';
import type { StepDrafts } from '../drafts/step-drafts';
import { memberSelectionKey, poolMemberKey } from '../model/member-key';
import { withDecisions, type ListFreeze } from './list-freeze';
import type { Board } from './state';

const editedCompanies = ({ plans }: StepDrafts): string[] =>
  Object.values(plans).flatMap((plan) =>
    Object.values(plan).flatMap(({ company }) => (company ? poolMemberKey(...company) : [])),
  );

/**
 * Reads companies that have left the list although the user has edited their mails. They were often decided on another device:
 * he has to know, and must not go on editing.
 */
export function createMissingCompanies(
  { store, getProps }: Pick<Board, 'store' | 'getProps'>,
  freeze: ListFreeze,
) {
  /** Keys of the companies that were read after they had left the list. */
  const read = new Set<string>();

  async function update(key: string): Promise<void> {
    const [agentId = 0, companyId = 0] = key.split(':').map(Number);
    const response = await readWithRetries(() => getOutreachPoolMemberDetail(agentId, companyId));
    // Read again after the next load.
    if (response.error !== undefined) return;
    read.add(key);
    const latest = response.data;
    const withLatest = (member: OutreachPoolMember) =>
      memberSelectionKey(member) === key ? withDecisions(member, latest) : member;
    store.setState(({ data }) => ({ data: data && { ...data, members: data.members.map(withLatest) } }));
    settleDrafts(getProps().readDrafts(), latest.plan);
  }

  /** Called after a load, with the companies that are in the list. */
  return async (listed: readonly OutreachPoolMember[]): Promise<void> => {
    const listedKeys = new Set(listed.map((member) => memberSelectionKey(member)));
    for (const key of listedKeys) read.delete(key);
    const edited = [...editedCompanies(getProps().readDrafts()), freeze.getInteraction().editedKey ?? ''];
    const missing = [...new Set(edited)].filter((key) => key && !listedKeys.has(key) && !read.has(key));
    await Promise.all(missing.map(update));
  };
}
