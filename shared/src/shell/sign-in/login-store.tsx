import { createStore } from 'zustand';
import { defineSimpleStore } from '@/platform/simple-store';

/** The sign-in store: what the user typed on the way in and the steps of each way. */
export interface LoginState {
  loading: boolean;
}

const store = defineSimpleStore('a LoginProvider', 'useLoginContext', () =>
  createStore<LoginState>(() => ({ loading: false })),
);
export const LoginProvider = store.Provider;
export const useLoginContext = store.useContext;
