import { useStore } from 'zustand';
import { defineDraft } from '@/core/auth/define-draft';
import { untilContactsSaved } from '../data/contacts-lock';
import { keyOfContact } from '../data/key-contact';
import type { KeyContactCardProps } from './props';
import { defineEntityStore } from '../store/entity-store';

export type ContactAction = 'search' | 'verify' | 'reveal' | 'check';

/** Pending actions by contact. They survive closing the card because they may cost points. */
const useBusyStore = defineEntityStore<readonly ContactAction[]>();
const NONE: readonly ContactAction[] = [];
/**
 * Request id of a pending phone order, stored on the device. A request without it starts another order, which is
 * charged again.
 */
const usePhoneRequest = defineDraft<string>('phone', (id) => id);

export type ContactActionOptions = Pick<
  KeyContactCardProps,
  'contact' | 'companyBasicId' | 'canUnlock' | 'onUnlocked'
>;

export function usePendingContactActions({ contact, companyBasicId }: ContactActionOptions) {
  const store = useBusyStore();
  const key = `${companyBasicId} ${keyOfContact(contact)}`;
  const busy = useStore(store, (busyByContact) => busyByContact[key]) ?? NONE;
  const readBusy = () => store.getState()[key] ?? NONE;
  const order = usePhoneRequest(key);

  return {
    key,
    busy,
    phoneRequest: order.value,
    /** The current value, not the one of the last render. */
    readPhoneRequest: order.read,
    savePhoneRequest: (id: string | undefined) => (id ? order.save(id) : order.discard()),
    /** Returns undefined if the action is already running. */
    async runAction<Result>(action: ContactAction, call: () => Promise<Result>): Promise<Result | undefined> {
      if (readBusy().includes(action)) return undefined;
      store.setState({ [key]: [...readBusy(), action] });
      await untilContactsSaved(companyBasicId);
      const result = await call();
      store.setState({ [key]: readBusy().filter((other) => other !== action) });
      return result;
    },
  };
}
export type PendingContactActions = ReturnType<typeof usePendingContactActions>;
