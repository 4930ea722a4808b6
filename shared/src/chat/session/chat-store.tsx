import { createStore } from 'zustand';
import { defineSimpleStore } from '@/platform/simple-store';

/** The chat store: messages in memory, reply streams and their recovery. */
export interface ChatState {
  reportPreviewVisable: boolean;
}

const store = defineSimpleStore('a ChatProvider', 'useChatContext', () =>
  createStore<ChatState>(() => ({ reportPreviewVisable: false })),
);
export const ChatProvider = store.Provider;
export const useChatContext = store.useContext;
