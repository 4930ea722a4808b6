import { getAgent } from '@/agents/calls/agents';
import { deepPatch } from '@/agents/model/deep-patch';
import { changesOf, isAgentFormDirty } from '@/agents/model/unsaved';
import { readWithRetries } from '@/core/http/lost-response';
import type { OutreachPromptSlots } from '../../model/form';
import type { OutreachQuickStartDraft } from './draft';
import { buildQuickStartPayload } from './request';

const storedPartOf = (draft: OutreachQuickStartDraft) => {
  const { name, prompt_slots } = buildQuickStartPayload(draft, '', null);
  return { name, prompt_slots };
};

/** Whether an assistant has what an earlier draft says where the two differ. */
export async function isMadeOf(
  agentId: number,
  earlier: OutreachQuickStartDraft,
  later: OutreachQuickStartDraft,
): Promise<boolean> {
  const difference = changesOf(storedPartOf(earlier), storedPartOf(later));
  if (!Object.keys(difference).length) return false;
  const agent = await readWithRetries(() => getAgent<OutreachPromptSlots>(agentId));
  return agent.error === undefined && !isAgentFormDirty(deepPatch(agent.data, difference), agent.data);
}
