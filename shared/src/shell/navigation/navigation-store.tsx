import { createStore } from 'zustand';
import { defineSimpleStore } from '@/platform/simple-store';

/** The navigation store: conversations, files, favourites, the user record and notices. */
export interface NavigationState {
  chatInput: string;
}

const store = defineSimpleStore('a NavigationProvider', 'useNavigationContext', () =>
  createStore<NavigationState>(() => ({ chatInput: '' })),
);
export const NavigationProvider = store.Provider;
export const useNavigationContext = store.useContext;
