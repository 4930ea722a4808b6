import { getAgent } from '@/agents/calls/agents';
import { readWithRetries } from '@/core/http/lost-response';
import { changesOf } from '@/platform/changes-of';
import { deepPatch, type DeepPartial } from '@/platform/deep-patch';
import { isSame } from '@/platform/rebase';
import type { OutreachPromptSlots } from '../../model/form';
import type { OutreachQuickStartDraft } from './draft';
import { buildQuickStartPayload } from './request';

/** The part of a draft that can be compared with the assistant's record. */
const storedFieldsOf = (draft: OutreachQuickStartDraft) => {
  const { name, prompt_slots } = buildQuickStartPayload(draft, '', null);
  return { name, prompt_slots };
};

/** Whether the record already has all values of the change. */
const contains = <Value extends object>(record: Value, change: DeepPartial<Value>): boolean =>
  isSame(deepPatch(record, change), record);

/**
 * Finds the draft from which the service has created an assistant: the first one that arrived. That may be an earlier one whose
 * response was lost. The fields in which it differs from the newest tell.
 */
export async function findUsedDraft(
  agentId: number,
  earlier: readonly OutreachQuickStartDraft[],
  newest: OutreachQuickStartDraft,
): Promise<OutreachQuickStartDraft> {
  const differing = earlier.flatMap((draft) => {
    const difference = changesOf(storedFieldsOf(draft), storedFieldsOf(newest));
    return Object.keys(difference).length ? { draft, difference } : [];
  });
  const [first] = differing;
  if (!first) return newest;
  const agent = await readWithRetries(() => getAgent<OutreachPromptSlots>(agentId));
  // Unknown: if this returned the newest draft, the caller would discard it, although it may not have been used.
  if (agent.error !== undefined) return first.draft;
  const used = differing.find(({ difference }) => contains(agent.data, difference));
  return used?.draft ?? newest;
}
