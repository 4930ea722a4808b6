import { getAgent } from '@/agents/calls/agents';
import { readWithRetries } from '@/core/http/lost-response';
import { changesOf } from '@/platform/changes-of';
import { deepPatch } from '@/platform/deep-patch';
import { isSame } from '@/platform/rebase';
import type { OutreachPromptSlots } from '../../model/form';
import type { OutreachQuickStartDraft } from './draft';
import { buildQuickStartPayload } from './request';

const storedFieldsOf = (draft: OutreachQuickStartDraft) => {
  const { name, prompt_slots } = buildQuickStartPayload(draft, '', null);
  return { name, prompt_slots };
};

/** Whether an assistant was created from the earlier of two drafts, judged by the fields in which they differ. */
export async function isCreatedFrom(
  agentId: number,
  earlier: OutreachQuickStartDraft,
  later: OutreachQuickStartDraft,
): Promise<boolean> {
  const difference = changesOf(storedFieldsOf(earlier), storedFieldsOf(later));
  if (!Object.keys(difference).length) return false;
  const agent = await readWithRetries(() => getAgent<OutreachPromptSlots>(agentId));
  return agent.error === undefined && isSame(deepPatch(agent.data, difference), agent.data);
}
