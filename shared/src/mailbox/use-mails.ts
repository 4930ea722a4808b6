import { useStore } from 'zustand';
import type { StoreHook } from '@/platform/store-context';
import { onceFor } from '@/platform/once-for';
import { createMailFlow, type MailFlow } from './mail-flow';
import { createEmailStore, type EmailState } from './mail-store';
import { useEmailPlace } from './store';

/** One for each user, made with the first mail screen that opens; it goes with the user. */
const mailsOf = onceFor((_place: object) => {
  const store = createEmailStore();
  return { store, flow: createMailFlow(store) };
});
const useMails = () => mailsOf(useEmailPlace());

export const useEmailContext = ((selector?: (state: EmailState) => unknown) =>
  useStore(useMails().store, selector ?? ((state) => state))) as StoreHook<EmailState>;
export const useMailFlow = (): MailFlow => useMails().flow;
