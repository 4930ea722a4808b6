import type { StoreApi } from 'zustand';
import type { AuthContextValue } from '@/core/auth';
import { createEditor } from './editor';
import { ensureOutreachFeatures } from './features';
import { createList } from './list';
import { createPoolFill } from './pool-fill';
import type { OutreachState } from './types';

export function createActions(store: StoreApi<OutreachState>, auth: StoreApi<AuthContextValue>) {
  const { upsert, ...list } = createList(store, auth);
  // Loaded now, as the features decide which fields a form must have when it is saved.
  const userId = auth.getState().authData?.userId;
  if (userId) void ensureOutreachFeatures(userId);
  const { dropForms, ...editor } = createEditor(store, auth, async (saved) => {
    upsert(saved);
    await list.refreshAgents();
  });
  return {
    ...list,
    ...editor,
    ...createPoolFill(store),
    deleteAgent: (id: number) => list.deleteAgent(id, () => dropForms(id)),
  };
}
