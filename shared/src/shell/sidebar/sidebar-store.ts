import { createStore } from 'zustand';
import { defineSimpleStore } from '@/platform/simple-store';
import type { SectionId } from '@/routing/router';
import { DEFAULT_SIDEBAR_WIDTH } from './frame/sidebar-sizes';

/** State that the parts of the sidebar share; it exists while the sidebar is mounted. */
interface SidebarState {
  /** The width of the docked panel, also while the sidebar is collapsed. */
  width: number;
  /** The active area; empty if it has no entry. */
  activeMainNav: SectionId | '';
  search: string;
  renaming: { id: number; name: string } | null;
  deleting: number | null;
  /** The dialog opened from the footer. */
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
/** The store itself, for changes with `setState`. */
export const useSidebarStore = store.useStoreApi;
