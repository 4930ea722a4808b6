import { defineJob, json, recordOrEmpty, routes, SECOND, type World } from '../../core';
import type { AgentRecord } from '../../agents/records';
import { agents } from '../../agents/seed';
import { agentOf } from '../../agents/visible';
import type { ProspectCompany } from '../../prospects/records';
import { companiesOf } from '../../prospects/seed';
import { mayBuy, tradeOf } from '../../trade/trade';
import { mails } from '../mails/mails';
import { notify } from '../notify';
import { addToPool, findMember, poolOf } from './members';
import { addReview, fillReview } from './reviews';
import { reachableContacts } from './reachable-contacts';
import { reasonFor, targetProfileOf } from './target-profile';

/** A search for companies that fit the assistant. They are added to its pool as proposals, which the user reviews. */
interface Fill {
  agent_id: number;
  recommended?: number;
  skipped?: string;
}

/** The user's companies that are in no pool and have a mail address. */
export const reachableCompanies = (world: World, user_id: string): ProspectCompany[] =>
  companiesOf(world, user_id).filter(
    (company) => !company.deleted_at && !company.outreach_agent_id && reachableContacts(company).length > 0,
  );

/** Those that may buy what the user sells, and to which no assistant has written. */
export function reachableBuyers(world: World, user_id: string): ProspectCompany[] {
  const trade = tradeOf(world, user_id);
  const contacted = new Set(world.get(mails).map(({ company_basic_id }) => company_basic_id));
  return reachableCompanies(world, user_id).filter(
    (company) => mayBuy(trade, company) && !contacted.has(company.id),
  );
}

/** Those in the assistant's groups that fit its target profile. */
export function companiesFor(world: World, agent: Pick<AgentRecord, 'user_id' | 'prompt_slots'>) {
  const groups = (recordOrEmpty(agent.prompt_slots['prospect'])['sea_group_ids'] ?? []) as number[];
  const isTarget = targetProfileOf(agent);
  return reachableBuyers(world, agent.user_id).filter(
    (company) => (!groups.length || groups.includes(company.sea_group_id ?? 0)) && isTarget(company),
  );
}

const fillJob = defineJob<Fill>('pool-fill', {
  stages: { searching: 8 * SECOND },
  finish(world, fill) {
    const agent = world.byId(agents, fill.agent_id);
    if (!agent) return;
    const { pool_capacity = 50 } = recordOrEmpty(agent.prompt_slots['schedule']) as {
      pool_capacity?: number;
    };
    const room = pool_capacity - poolOf(world, agent.id).length;
    // Companies that the user has rejected are not proposed again.
    const selectedCompanies = companiesFor(world, agent)
      .filter(({ id }) => findMember(world, agent.id, id)?.started_at !== null)
      .slice(0, Math.min(5, room));
    if (!selectedCompanies.length) {
      fill.skipped = room > 0 ? '公海里没有新的符合条件的公司' : '触达池已满';
      return;
    }
    for (const company of selectedCompanies) addToPool(world, agent, company);
    const companies = selectedCompanies.map((company, index) => ({
      company_basic_id: company.id,
      reason: reasonFor(company),
      score: 0.95 - index * 0.05,
    }));
    addReview(world, fillReview(agent.id, companies));
    fill.recommended = selectedCompanies.length;
    notify(
      world,
      agent,
      'pool_fill',
      `跟进池新增 ${selectedCompanies.length} 家客户`,
      '助手按你的目标画像补充了新的潜在客户。',
    );
  },
});

const latestJob = (world: World, agent_id: number) =>
  fillJob.all(world).findLast(({ data }) => data.agent_id === agent_id);
export const isFilling = (world: World, agent_id: number): boolean =>
  latestJob(world, agent_id)?.done === false;

const toBody = (job: ReturnType<typeof latestJob>) => ({
  data: {
    status: !job ? 'idle' : job.done ? 'done' : 'in_progress',
    skipped_reason: job?.data.skipped ?? null,
    recommended_count: job?.data.recommended ?? 0,
    error: null,
  },
});

export default routes((on) => {
  on.post('/agents/:id/reviews/generate', (call) => {
    const agent = agentOf(call);
    const running = latestJob(call.world, agent.id);
    const job = running && !running.done ? running : fillJob.start(call.world, { agent_id: agent.id });
    return json(toBody(job), 202);
  });
  on.get('/agents/:id/reviews/generate/status', (call) => toBody(latestJob(call.world, agentOf(call).id)));
  on.get('/agents/:id/outreach-pool/fill/replace/status', () => ({ data: { status: 'done' } }));
});
