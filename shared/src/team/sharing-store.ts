import { createStore } from 'zustand';
import type { ChatMessage } from '@/chat/types';
import { apiCall, jsonRequest } from '@/core/http';
import { defineSimpleStore } from '@/platform/simple-store';

/** Messages of a chat that everybody with the link can read. */
export interface SharingGroup {
  id: number;
  name: string;
  created_at: string;
  meta: { hash: string; chat_id: number };
}

/** Results that the user shared by link. */
export interface SharingState {
  loading: boolean;
  /** Messages of the open chat are being picked for a link. */
  chatSharingMode: boolean;
  setChatSharingMode(on: boolean): void;
  /** The shared conversation on show, with its messages (oldest first) and its prospects. */
  group: SharingGroup | null;
  groupMessages: ChatMessage[];
  sharingCompanies: { id: number }[];
  /** Null when the service refused; the caller says so. */
  createSharing(
    name: string,
    messageIds: (number | string)[],
    chatId: number,
  ): Promise<{ group: SharingGroup } | null>;
  shareImageGenerating: boolean;
  /** Null until the share image is built; nothing offers it before. */
  generateShareImageFromMessages: ((messages: ChatMessage[]) => void) | null;
}

const store = defineSimpleStore('a SharingProvider', 'useSharingContext', () =>
  createStore<SharingState>((set) => ({
    loading: false,
    chatSharingMode: false,
    setChatSharingMode: (chatSharingMode) => set({ chatSharingMode }),
    group: null,
    groupMessages: [],
    sharingCompanies: [],
    async createSharing(name, message_ids, chat_id) {
      const body = { name, message_ids, chat_id };
      const { data } = await apiCall<{ group?: SharingGroup }>(
        '/sharing/messages',
        jsonRequest('POST', body),
      );
      return data?.group?.meta?.hash ? { group: data.group } : null;
    },
    shareImageGenerating: false,
    generateShareImageFromMessages: null,
  })),
);
export const SharingProvider = store.Provider;
export const useSharingContext = store.useContext;
/** The store itself, or nothing outside its provider. */
export const useOptionalSharingStore = store.useOptionalStoreApi;
