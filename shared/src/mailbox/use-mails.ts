import { useStore, type StoreApi } from 'zustand';
import type { StoreHook } from '@/platform/store-context';
import { createMailFlow, type MailFlow } from './mail-flow';
import { createEmailStore, type EmailState } from './mail-store';
import { useEmailPlace } from './store';

/** One for each user, made with the first mail screen that opens; it goes with the user. */
const mailsOf = new WeakMap<object, { store: StoreApi<EmailState>; flow: MailFlow }>();

function useMails() {
  const place = useEmailPlace();
  let mails = mailsOf.get(place);
  if (!mails) {
    const store = createEmailStore();
    mails = { store, flow: createMailFlow(store) };
    mailsOf.set(place, mails);
  }
  return mails;
}

export const useEmailContext = ((selector?: (state: EmailState) => unknown) =>
  useStore(useMails().store, selector ?? ((state) => state))) as StoreHook<EmailState>;
export const useMailFlow = (): MailFlow => useMails().flow;
