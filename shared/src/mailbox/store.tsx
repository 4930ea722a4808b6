import { createStore } from 'zustand';
import { defineAccountStore } from '@/core/auth';

/** Ties the mail store to the signed-in user. Empty, because every start loads this file; see `use-mails.ts`. */
const emails = defineAccountStore<object>('an EmailProvider', 'useEmailContext', () => ({
  store: createStore(() => ({})),
}));
export const EmailProvider = emails.Provider;
export const useEmailOwner = emails.useStoreApi;
