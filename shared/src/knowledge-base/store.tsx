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

const directory = defineAccountStore<KnowledgeBaseState>(
  'a KnowledgeBaseProvider',
  'useKnowledgeBaseContext',
  () => ({
    store: createStore(() => ({ nav: [], created: null, submitted: null })),
  }),
);
export const KnowledgeBaseProvider = directory.Provider;
export const useKnowledgeBaseContext = directory.useContext;
export const useKnowledgeBaseStore = directory.useStoreApi;
