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

/** Finds the draft from which an assistant was created, judged by the fields in which the earlier ones differ from the newest. */
export async function findUsedDraft(
  agentId: number,
  earlier: readonly OutreachQuickStartDraft[],
  newest: OutreachQuickStartDraft,
): Promise<OutreachQuickStartDraft> {
  const others = earlier.flatMap((draft) => {
    const difference = changesOf(storedFieldsOf(draft), storedFieldsOf(newest));
    return Object.keys(difference).length ? { draft, difference } : [];
  });
  const [first] = others;
  if (!first) return newest;
  const agent = await readWithRetries(() => getAgent<OutreachPromptSlots>(agentId));
  // Unknown. The caller discards the newest draft if this returns it, but it may not have been used.
  if (agent.error !== undefined) return first.draft;
  const used = others.find(({ difference }) => isSame(deepPatch(agent.data, difference), agent.data));
  return used?.draft ?? newest;
}
