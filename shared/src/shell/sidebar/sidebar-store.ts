import { createStore } from 'zustand';
import { defineSimpleStore } from '@/platform/simple-store';
import type { SectionId } from '@/routing/router';
import { DEFAULT_SIDEBAR_WIDTH } from './frame/sidebar-sizes';

/** What the parts of one sidebar share; the mounted sidebar owns it. */
interface SidebarState {
  /** Of the docked panel, also while the rail shows. */
  width: number;
  /** The area the user is in; empty where no entry stands for it. */
  activeMainNav: SectionId | '';
  search: string;
  renaming: { id: number; name: string } | null;
  deleting: number | null;
  /** The dialog that the user has opened from here. */
  dialog: 'feedback' | 'points' | 'enterprise' | null;
  unreadMessages: number;
}

const store = defineSimpleStore('a SidebarProvider', 'useSidebar', () =>
  createStore<SidebarState>(() => ({
    width: DEFAULT_SIDEBAR_WIDTH,
    activeMainNav: 'chat',
    search: '',
    renaming: null,
    deleting: null,
    dialog: null,
    unreadMessages: 0,
  })),
);
export const SidebarProvider = store.Provider;
export const useSidebar = store.useContext;
/** The store itself: parts change it with `setState`. */
export const useSidebarStore = store.useStoreApi;
