import type { StoreApi } from 'zustand';
import type { AuthContextValue } from '@/core/auth';
import { createEditorWork } from './editor';
import { createListWork } from './list';
import type { OutreachState } from './types';

export function createWork(store: StoreApi<OutreachState>, auth: StoreApi<AuthContextValue>) {
  const list = createListWork(store, auth);
  return { ...list, ...createEditorWork(store, auth, list.refreshAgents) };
}
