import { createStore } from 'zustand';
import { defineAccountStore } from '@/core/auth';

/** The user's own mailboxes and their mails. */
export interface EmailState {
  loading: boolean;
}

const emails = defineAccountStore<EmailState>('an EmailProvider', 'useEmailContext', () => ({
  store: createStore(() => ({ loading: false })),
}));
export const EmailProvider = emails.Provider;
export const useEmailContext = emails.useContext;
