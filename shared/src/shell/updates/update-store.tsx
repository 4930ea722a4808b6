import { createStore } from 'zustand';
import { defineSimpleStore } from '@/platform/simple-store';

/** Where the application's own update stands: looked for, downloading, ready, installing. */
export interface DesktopUpdateState {
  status: 'idle' | 'checking' | 'downloading' | 'ready' | 'installing' | 'error';
}

const store = defineSimpleStore('a DesktopUpdateProvider', 'useDesktopUpdate', () =>
  createStore<DesktopUpdateState>(() => ({ status: 'idle' })),
);
export const DesktopUpdateProvider = store.Provider;
export const useDesktopUpdate = store.useContext;
