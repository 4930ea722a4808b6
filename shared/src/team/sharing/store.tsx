import { useCallback } from 'react';
import { createStore, type StoreApi } from 'zustand';
import type { ChatMessage } from '@/conversation/types';
import { defineAccountStore } from '@/core/auth';
import { navigationContext } from '@/navigation/navigation-context';
import { latestRun } from '@/platform/latest-run';
import { accountActions } from '@/core/auth/account-actions';
import type { ProspectCompany } from '@/prospects/data/company';
import type { SharedChat, SharingGroup } from './api';

/** The user's sharing state: selecting messages for a link, and the open shared conversation. */
export interface SharingState {
  /** Whether the user is selecting messages of the open chat for a link. */
  chatSharingMode: boolean;
  setChatSharingMode(on: boolean): void;
  /** The link of the open shared conversation, with its messages (oldest first) and companies. */
  group: SharingGroup | null;
  groupMessages: ChatMessage[];
  sharingCompanies: ProspectCompany[];
  /** At least some of the companies failed to load. */
  sharingCompaniesFailed: boolean;
  refreshSharingCompanies(): Promise<void>;
  refreshSharingSpecificCompany(id: number): Promise<void>;
  /**
   * Loads the conversation of a link. Returns null if there is none or a later call has superseded this one, and
   * "failed" if it cannot be read.
   */
  refreshByHash(hash: string): Promise<SharedChat | null | 'failed'>;
  clearSharingSession(): void;
  /** Returns null on failure; the caller shows the error. */
  createSharing(
    name: string,
    messageIds: (number | string)[],
    chatId: number,
  ): Promise<{ group: SharingGroup } | null>;
  /** Returns false on failure; the caller shows the error. Also closes the conversation of the deleted link. */
  deleteSharing(id: number): Promise<boolean>;
}

const EMPTY_SESSION = {
  group: null,
  groupMessages: [],
  sharingCompanies: [],
  sharingCompaniesFailed: false,
};

const sharing = defineAccountStore<SharingState>('a SharingProvider', 'useSharingContext', () => {
  const reading = latestRun();
  const loadActions = accountActions(async () => (await import('./actions')).createActions(store));
  const store: StoreApi<SharingState> = createStore((set) => ({
    chatSharingMode: false,
    setChatSharingMode: (chatSharingMode) => set({ chatSharingMode }),
    ...EMPTY_SESSION,
    async refreshByHash(hash) {
      const isCurrent = reading.start();
      return (await loadActions()).readByHash(hash, isCurrent);
    },
    refreshSharingCompanies: async () => (await loadActions()).refreshCompanies(),
    refreshSharingSpecificCompany: async (id) => (await loadActions()).refreshCompany(id),
    clearSharingSession() {
      // Makes a running load outdated, so that it does not fill the store again.
      reading.cancel();
      set(EMPTY_SESSION);
    },
    createSharing: async (...messages) => (await loadActions()).createSharing(...messages),
    deleteSharing: async (id) => (await loadActions()).deleteSharing(id),
  }));
  return { store };
});
export const SharingProvider = sharing.Provider;
export const useSharingContext = sharing.useContext;
/** The store itself, or undefined outside its provider. */
export const useOptionalSharingStore = sharing.useOptionalStoreApi;

/** Ends the selection of messages, for a link or a favourite. */
export function useEndSelection(): () => void {
  const navigationStore = navigationContext.useStoreApi();
  const store = useOptionalSharingStore();
  return useCallback(() => {
    const { setChatFavoriteMode, setSelectedMessages } = navigationStore.getState();
    setChatFavoriteMode(false);
    setSelectedMessages([]);
    store?.getState().setChatSharingMode(false);
  }, [navigationStore, store]);
}
