import type { StoreApi } from 'zustand';
import type { AuthContextValue } from '@/core/auth';
import { createEditorWork } from './editor';
import { ensureOutreachFeatures } from './features';
import { createListWork } from './list';
import { createPoolFillWork } from './pool-fill';
import type { OutreachState } from './types';

export function createWork(store: StoreApi<OutreachState>, auth: StoreApi<AuthContextValue>) {
  const { upsert, ...list } = createListWork(store, auth);
  const me = auth.getState().authData?.userId;
  if (me) void ensureOutreachFeatures(me);
  const { discard, ...editor } = createEditorWork(store, auth, async (saved) => {
    upsert(saved);
    await list.refreshAgents();
  });
  return {
    ...list,
    ...editor,
    ...createPoolFillWork(store, auth),
    deleteAgent: (id: number) => list.deleteAgent(id, () => discard(id)),
  };
}
