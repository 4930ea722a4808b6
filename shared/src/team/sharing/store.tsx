import { useCallback } from 'react';
import { createStore, type StoreApi } from 'zustand';
import type { ChatMessage } from '@/conversation/types';
import { defineAccountStore } from '@/core/auth';
import { navigationContext } from '@/navigation/navigation-context';
import { latestRun } from '@/platform/latest-run';
import { onFirstUse } from '@/platform/on-first-use';
import type { ProspectCompany } from '@/prospects/data/company';
import type { SharedChat, SharingGroup } from './api';

/** Results that the user shared by link, and the shared conversation on show. */
export interface SharingState {
  /** Messages of the open chat are being picked for a link. */
  chatSharingMode: boolean;
  setChatSharingMode(on: boolean): void;
  /** The shared conversation on show, with its messages (oldest first) and its prospects. */
  group: SharingGroup | null;
  groupMessages: ChatMessage[];
  sharingCompanies: ProspectCompany[];
  /** They could not be read, or not all of them. */
  sharingCompaniesFailed: boolean;
  refreshSharingCompanies(): Promise<void>;
  refreshSharingSpecificCompany(id: number): Promise<void>;
  /**
   * Shows the conversation behind a link. Null when there is none, "failed" when it could not be read; nothing
   * changes for a reading that a later one has overtaken.
   */
  refreshByHash(hash: string): Promise<SharedChat | null | 'failed'>;
  clearSharingSession(): void;
  /** Null when the service refused; the caller says so. */
  createSharing(
    name: string,
    messageIds: (number | string)[],
    chatId: number,
  ): Promise<{ group: SharingGroup } | null>;
  /** False when the service refused; the caller says so. The conversation on show goes with its link. */
  deleteSharing(id: number): Promise<boolean>;
}

const NOTHING_SHARED = {
  group: null,
  groupMessages: [],
  sharingCompanies: [],
  sharingCompaniesFailed: false,
};

const sharing = defineAccountStore<SharingState>('a SharingProvider', 'useSharingContext', () => {
  const nextReading = latestRun();
  const loads = onFirstUse(async () => (await import('./loads')).createLoads(store));
  const store: StoreApi<SharingState> = createStore((set) => ({
    chatSharingMode: false,
    setChatSharingMode: (chatSharingMode) => set({ chatSharingMode }),
    ...NOTHING_SHARED,
    async refreshByHash(hash) {
      const isCurrent = nextReading();
      return (await loads()).readByHash(hash, isCurrent);
    },
    refreshSharingCompanies: async () => (await loads()).refreshCompanies(),
    refreshSharingSpecificCompany: async (id) => (await loads()).refreshCompany(id),
    clearSharingSession() {
      nextReading();
      set(NOTHING_SHARED);
    },
    createSharing: async (...messages) => (await loads()).createSharing(...messages),
    deleteSharing: async (id) => (await loads()).deleteSharing(id),
  }));
  return { store };
});
export const SharingProvider = sharing.Provider;
export const useSharingContext = sharing.useContext;
/** The store itself, or nothing outside its provider. */
export const useOptionalSharingStore = sharing.useOptionalStoreApi;

/** Ends the picking of messages, be it for a link or for a favourite. */
export function useEndSelection(): () => void {
  const navigation = navigationContext.useStoreApi();
  const store = useOptionalSharingStore();
  return useCallback(() => {
    const { setChatFavoriteMode, setSelectedMessages } = navigation.getState();
    setChatFavoriteMode(false);
    setSelectedMessages([]);
    store?.getState().setChatSharingMode(false);
  }, [navigation, store]);
}
