import { getAgent } from '@/agents/calls/agents';
import { readWithRetries } from '@/core/http/lost-response';
import { changesOf } from '@/platform/changes-of';
import { deepPatch } from '@/platform/deep-patch';
import { isSame } from '@/platform/rebase';
import { loadAllPoolCompanyIds } from '../../calls/pool';
import type { OutreachQuickStartDraft } from './draft';
import { buildQuickStartPayload } from './request';
import type { SentDrafts } from './state';

type Draft = OutreachQuickStartDraft;
const requestOf = (draft: Draft) => buildQuickStartPayload(draft, '', null);
const isSameRequest = (one: Draft, other: Draft): boolean => isSame(requestOf(one), requestOf(other));

type Facts = Record<string, unknown>;
interface Assistant {
  name: string;
  prompt_slots?: object;
  company_basic_ids: readonly number[];
}
/** What can be compared between a request and its assistant. */
const factsOf = ({ name, prompt_slots, company_basic_ids }: Assistant): Facts => ({
  ...prompt_slots,
  name,
  companies: company_basic_ids.toSorted((one, other) => one - other),
});
const contains = (facts: Facts, change: Facts): boolean => isSame(deepPatch(facts, change), facts);

/** Whether the assistant has something of one draft that the other one lacks. */
function hasMoreOf(one: Draft, other: Draft, assistant: Facts): boolean {
  const otherFacts = factsOf(requestOf(other));
  return Object.entries(changesOf(factsOf(requestOf(one)), otherFacts)).some(
    ([name, value]) => contains(assistant, { [name]: value }) && !contains(otherFacts, { [name]: value }),
  );
}

/**
 * Finds the draft from which the service has created an assistant: the first one that arrived. That may be an earlier one whose
 * response was lost. Undefined if the assistant does not tell.
 */
export async function findUsedDraft(
  agentId: number | null,
  { newest, earlier }: SentDrafts,
): Promise<Draft | undefined> {
  if (earlier.every((draft) => isSameRequest(draft, newest))) return newest;
  if (agentId === null) return undefined;
  const [agent, pool] = await Promise.all([
    readWithRetries(() => getAgent<object>(agentId)),
    readWithRetries(() => loadAllPoolCompanyIds(agentId)),
  ]);
  if (agent.error !== undefined || pool.error !== undefined) return undefined;
  const assistant = factsOf({ ...agent.data, company_basic_ids: pool.data });
  const isRather = (one: Draft, other: Draft) =>
    hasMoreOf(one, other, assistant) && !hasMoreOf(other, one, assistant);
  const drafts = [newest, ...earlier];
  return drafts.find((draft) =>
    drafts.every((other) => isSameRequest(draft, other) || isRather(draft, other)),
  );
}
