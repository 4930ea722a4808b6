import type { StoreApi } from 'zustand';
import { showGlobalErrorNotice, showGlobalToast } from '@/design/theme';
import { createAgent } from '../calls/agents';
import { audienceRequest, type AudienceDraft } from '../model/audience-request';
import type { AgentList } from './list';
import type { AgentState } from './types';

export const createAudiences =
  (store: StoreApi<AgentState>, list: AgentList) =>
  async (input: AudienceDraft): Promise<number | null> => {
    store.setState({ isCreating: true });
    const answer = await createAgent(audienceRequest(input));
    store.setState({ isCreating: false });
    if (answer.error !== undefined) {
      showGlobalErrorNotice(answer, { fallback: '创建失败' });
      return null;
    }
    list.add(answer.data);
    showGlobalToast('客群已创建', 'success');
    return answer.data.id;
  };
