import { useStore } from 'zustand';
import { defineDraft } from '@/core/auth/define-draft';
import { keyOfContact } from '../data/key-contact';
import type { KeyContactCardProps } from './props';
import { defineEntityStore } from '../store/entity-store';

export type ContactAction = 'search' | 'verify' | 'reveal' | 'check';

/** What is under way for somebody, also when the card has been left: it may cost points. */
interface Work {
  busy: readonly ContactAction[];
}
const useAllWork = defineEntityStore<Work>();
const NOTHING: Work = { busy: [] };
/**
 * The order of a number that has not come yet. Asking with it goes on with the order, without it begins another, which costs
 * points again: it outlives a restart.
 */
const usePhoneRequest = defineDraft<string>('phone', (id) => id);
/** When a search for an address began. It goes on at the service while a reload or restart cuts off its answer. */
const useBegunSearch = defineDraft<number>('email_search', (at) => at);

export type ContactWorkOptions = Pick<
  KeyContactCardProps,
  'contact' | 'companyBasicId' | 'canUnlock' | 'onUnlocked'
>;

export function useWork({ contact, companyBasicId, canUnlock }: ContactWorkOptions) {
  const all = useAllWork();
  const key = `${companyBasicId} ${keyOfContact(contact)}`;
  const { busy } = useStore(all, (work) => work[key]) ?? NOTHING;
  const now = () => all.getState()[key] ?? NOTHING;
  const note = (part: Work) => all.setState({ [key]: part });
  const order = usePhoneRequest(key);

  return {
    busy,
    phoneRequest: order.value,
    /** Newer than what was last drawn. */
    currentRequest: order.read,
    begunSearch: useBegunSearch(key),
    notePhoneRequest: (id: string | undefined) => (id ? order.save(id) : order.discard()),
    /** Nothing when the action is not allowed or already runs. */
    async during<Answer>(action: ContactAction, call: () => Promise<Answer>): Promise<Answer | undefined> {
      if (!canUnlock || now().busy.includes(action)) return undefined;
      note({ busy: [...now().busy, action] });
      const answer = await call();
      note({ busy: now().busy.filter((other) => other !== action) });
      return answer;
    },
  };
}
export type ContactWork = ReturnType<typeof useWork>;
