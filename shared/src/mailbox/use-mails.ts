import { useStore } from 'zustand';
import type { StoreHook } from '@/platform/store-context';
import { onceFor } from '@/platform/once-for';
import { createMailActions, type MailActions } from './mail-actions';
import { createEmailStore, type EmailState } from './mail-store';
import { useEmailOwner } from './store';

/** One mail store for each user, created with the first mail screen. */
const getMails = onceFor((_owner: object) => {
  const store = createEmailStore();
  return { store, actions: createMailActions(store) };
});
const useMails = () => getMails(useEmailOwner());

export const useEmailContext = ((selector?: (state: EmailState) => unknown) =>
  useStore(useMails().store, selector ?? ((state) => state))) as StoreHook<EmailState>;
export const useMailActions = (): MailActions => useMails().actions;
