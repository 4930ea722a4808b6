import { createStore } from 'zustand';
import { defineSimpleStore } from '@/platform/simple-store';

/** Results that the user shared by link. */
export interface SharingState {
  loading: boolean;
}

const store = defineSimpleStore('a SharingProvider', 'useSharingContext', () =>
  createStore<SharingState>(() => ({ loading: false })),
);
export const SharingProvider = store.Provider;
export const useSharingContext = store.useContext;
