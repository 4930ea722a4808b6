import { createStore } from 'zustand';
import { defineAccountStore } from '@/core/auth';
import type { KbNavEntry, KbTask } from './api/records';

/** The state shared by the page and the sidebar. The open view and page are in the address. */
export interface KnowledgeBaseState {
  nav: readonly KbNavEntry[];
  /** Whether the user has a knowledge base; null until known. */
  created: boolean | null;
  /** The task that this client submitted last (`build/submitted-task.ts`). */
  submitted: KbTask | null;
}

const accountStore = defineAccountStore<KnowledgeBaseState>(
  'a KnowledgeBaseProvider',
  'useKnowledgeBaseContext',
  () => ({
    store: createStore(() => ({ nav: [], created: null, submitted: null })),
  }),
);
export const KnowledgeBaseProvider = accountStore.Provider;
export const useKnowledgeBaseContext = accountStore.useContext;
export const useKnowledgeBaseStore = accountStore.useStoreApi;
