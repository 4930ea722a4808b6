import { createStore } from 'zustand';
import { defineSimpleStore } from '@/platform/simple-store';

/** The user's own mailboxes and their mails. */
export interface EmailState {
  loading: boolean;
}

const store = defineSimpleStore('an EmailProvider', 'useEmailContext', () =>
  createStore<EmailState>(() => ({ loading: false })),
);
export const EmailProvider = store.Provider;
export const useEmailContext = store.useContext;
