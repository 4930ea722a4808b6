import { createStore } from 'zustand';
import { defineAccountStore } from '@/core/auth';

/** Where the mails of one user belong. Every start passes here, so it holds nothing; see `use-mails.ts`. */
const emails = defineAccountStore<object>('an EmailProvider', 'useEmailContext', () => ({
  store: createStore(() => ({})),
}));
export const EmailProvider = emails.Provider;
export const useEmailPlace = emails.useStoreApi;
