import { createStore } from 'zustand';
import { defineAccountStore } from '@/core/auth';
import type { KbNavEntry, KbTask } from './api/records';

/** What the page and the sidebar both show of the user's knowledge base. Which page is open stands in the address. */
export interface KnowledgeBaseState {
  nav: readonly KbNavEntry[];
  /** Null until that is known. */
  created: boolean | null;
  /** What was submitted here last (`build/submitted-task.ts`). */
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
