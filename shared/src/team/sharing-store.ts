import { createStore } from 'zustand';
import type { ChatMessage } from '@/conversation/types';
import { latestRun } from '@/platform/latest-run';
import { defineSimpleStore } from '@/platform/simple-store';
import type { ProspectCompany } from '@/prospects/company';
import {
  createMessageSharing,
  readSharedChat,
  readSharedCompanies,
  type SharedChat,
  type SharingGroup,
} from './sharing-api';

/** Results that the user shared by link, and the shared conversation on show. */
export interface SharingState {
  /** Messages of the open chat are being picked for a link. */
  chatSharingMode: boolean;
  setChatSharingMode(on: boolean): void;
  /** The shared conversation on show, with its messages (oldest first) and its prospects. */
  group: SharingGroup | null;
  groupMessages: ChatMessage[];
  sharingCompanies: ProspectCompany[];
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
}

const NOTHING_SHARED = { group: null, groupMessages: [], sharingCompanies: [] };

const store = defineSimpleStore('a SharingProvider', 'useSharingContext', () =>
  createStore<SharingState>((set) => {
    const nextReading = latestRun();
    return {
      chatSharingMode: false,
      setChatSharingMode: (chatSharingMode) => set({ chatSharingMode }),
      ...NOTHING_SHARED,
      async refreshByHash(hash) {
        const isCurrent = nextReading();
        const chat = await readSharedChat(hash);
        if (!isCurrent()) return null;
        if (!chat || chat === 'failed') {
          set(NOTHING_SHARED);
          return chat;
        }
        const sharingCompanies = await readSharedCompanies(hash);
        if (!isCurrent()) return null;
        set({ group: chat.group, groupMessages: chat.messages, sharingCompanies });
        return chat;
      },
      clearSharingSession() {
        nextReading();
        set(NOTHING_SHARED);
      },
      async createSharing(name, messageIds, chatId) {
        const { data } = await createMessageSharing(name, messageIds, chatId);
        return data?.group?.meta?.hash ? { group: data.group } : null;
      },
    };
  }),
);
export const SharingProvider = store.Provider;
export const useSharingContext = store.useContext;
/** The store itself, or nothing outside its provider. */
export const useOptionalSharingStore = store.useOptionalStoreApi;
