import { useStore } from 'zustand';
import { defineDraft } from '@/core/auth/define-draft';
import { untilContactsSaved } from '../data/contacts-lock';
import { keyOfContact } from '../data/key-contact';
import type { KeyContactCardProps } from './props';
import { defineEntityStore } from '../store/entity-store';

export type ContactAction = 'search' | 'verify' | 'reveal' | 'check';

/** Pending actions of a contact. They survive closing the card because they may cost points. */
interface BusyState {
  busy: readonly ContactAction[];
}
const useBusyStore = defineEntityStore<BusyState>();
const IDLE: BusyState = { busy: [] };
/**
 * Request id of a pending phone order, stored on the device. A request without it starts another order, which is
 * charged again.
 */
const usePhoneRequest = defineDraft<string>('phone', (id) => id);

export type ContactActionOptions = Pick<
  KeyContactCardProps,
  'contact' | 'companyBasicId' | 'canUnlock' | 'onUnlocked'
>;

export function usePendingContactActions({ contact, companyBasicId, canUnlock }: ContactActionOptions) {
  const all = useBusyStore();
  const key = `${companyBasicId} ${keyOfContact(contact)}`;
  const { busy } = useStore(all, (actions) => actions[key]) ?? IDLE;
  const current = () => all.getState()[key] ?? IDLE;
  const update = (part: BusyState) => all.setState({ [key]: part });
  const order = usePhoneRequest(key);

  return {
    key,
    busy,
    phoneRequest: order.value,
    /** The current value, not the one of the last render. */
    readPhoneRequest: order.read,
    savePhoneRequest: (id: string | undefined) => (id ? order.save(id) : order.discard()),
    /** Returns undefined if the action is not allowed or already running. */
    async runAction<Result>(action: ContactAction, call: () => Promise<Result>): Promise<Result | undefined> {
      if (!canUnlock || current().busy.includes(action)) return undefined;
      update({ busy: [...current().busy, action] });
      await untilContactsSaved(companyBasicId);
      const result = await call();
      update({ busy: current().busy.filter((other) => other !== action) });
      return result;
    },
  };
}
export type PendingContactActions = ReturnType<typeof usePendingContactActions>;
