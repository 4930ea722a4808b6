import type { StoreApi } from 'zustand';
import type { AuthContextValue } from '@/core/auth';
import { createEditorWork } from './editor';
import { ensureOutreachFeatures } from './features';
import { createListWork } from './list';
import { createPoolFillWork } from './pool-fill';
import type { OutreachState } from './types';

export function createWork(store: StoreApi<OutreachState>, auth: StoreApi<AuthContextValue>) {
  const { keep, ...list } = createListWork(store, auth);
  const me = auth.getState().authData?.userId;
  if (me) void ensureOutreachFeatures(me);
  const { forget, ...editor } = createEditorWork(store, auth, async (saved) => {
    keep(saved);
    await list.refreshAgents();
  });
  return {
    ...list,
    ...editor,
    ...createPoolFillWork(store, auth),
    deleteAgent: (id: number) => list.deleteAgent(id, () => forget(id)),
  };
}
