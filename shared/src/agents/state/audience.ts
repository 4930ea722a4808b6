import type { StoreApi } from 'zustand';
import { showGlobalErrorNotice, showGlobalToast } from '@/design/theme';
import { createOnce, type CreationMemory } from '../calls/create-once';
import { audienceRequest, type AudienceDraft } from '../model/audience-request';
import type { AgentList } from './list';
import type { AgentState } from './types';

export const createAudienceAction =
  (store: StoreApi<AgentState>, list: AgentList, userId: () => string) =>
  async (input: AudienceDraft, memory: CreationMemory): Promise<number | null> => {
    store.setState({ isCreating: true });
    const response = await createOnce(audienceRequest(input), userId(), memory);
    store.setState({ isCreating: false });
    if (response.error !== undefined) {
      showGlobalErrorNotice(response, { fallback: '创建失败' });
      return null;
    }
    // An earlier attempt's agent needs no update: `memory` recalls only attempts with the same input.
    const { agent } = response.data;
    list.add(agent);
    showGlobalToast('客群已创建', 'success');
    return agent.id;
  };
