import { readWithRetries } from '@/core/http/lost-response';
import { getOutreachPoolMemberDetail } from '../../calls/members';
import type { OutreachPoolMember } from '../../model/member';
import { removeDecidedDrafts } from '../drafts/remove-decided-drafts';
import type { StepDrafts } from '../drafts/step-drafts';
import { memberSelectionKey, poolMemberKey } from '../model/member-key';
import { withDecisions, type ListFreeze } from './list-freeze';
import type { Board } from './state';

const keysOfEditedCompanies = ({ plans }: StepDrafts): string[] =>
  Object.values(plans).flatMap((plan) =>
    Object.values(plan).flatMap(({ company }) => (company ? poolMemberKey(...company) : [])),
  );

/**
 * Checks companies whose mails the user has edited but which the service no longer lists. The mails were often decided on another
 * device: the user has to know, and must not go on editing.
 */
export function createMissingCompaniesCheck(
  { store, getProps }: Pick<Board, 'store' | 'getProps'>,
  freeze: ListFreeze,
) {
  /** Keys of the companies that were checked since they left the list. */
  const checked = new Set<string>();

  async function check(key: string): Promise<void> {
    const [agentId = 0, companyId = 0] = key.split(':').map(Number);
    const response = await readWithRetries(() => getOutreachPoolMemberDetail(agentId, companyId));
    // Checked again after the next load.
    if (response.error !== undefined) return;
    checked.add(key);
    const latest = response.data;
    // The board still shows the company that is being edited.
    const withLatest = (member: OutreachPoolMember) =>
      memberSelectionKey(member) === key ? withDecisions(member, latest) : member;
    store.setState(({ data, pages }) => {
      const page = pages[agentId];
      return {
        data: data && { ...data, members: data.members.map(withLatest) },
        pages: page ? { ...pages, [agentId]: { ...page, members: page.members.map(withLatest) } } : pages,
      };
    });
    removeDecidedDrafts(getProps().readDrafts(), latest.plan);
  }

  /** Called after a load, with the companies that are in the list. */
  return async (listed: readonly OutreachPoolMember[]): Promise<void> => {
    const listedKeys = new Set(listed.map((member) => memberSelectionKey(member)));
    for (const key of listedKeys) checked.delete(key);
    const edited = [
      ...keysOfEditedCompanies(getProps().readDrafts()),
      freeze.getInteraction().editedKey ?? '',
    ];
    const missing = [...new Set(edited)].filter((key) => key && !listedKeys.has(key) && !checked.has(key));
    await Promise.all(missing.map(check));
  };
}
