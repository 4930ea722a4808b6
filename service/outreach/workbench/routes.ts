import type { AgentRecord } from '../../agents/records';
import { pageOf, recordOrEmpty, routes, type Call } from '../../core';
import { agentOf } from '../../agents/visible';
import { spendablePoints } from '../../credit/ledger';
import { companiesOf } from '../../prospects/seed';
import { canSend } from '../mailboxes';
import { unreadReplies } from '../mails/records';
import { isBatchRunning } from '../pool/batches';
import { isFilling } from '../pool/fill';
import { poolFilter } from '../pool/filter';
import { poolOf } from '../pool/members';
import { countHeldForPoints } from '../pool/sending';
import { toMemberBody } from '../pool/response-bodies';
import { memberStatusOf, countAwaiting } from '../pool/status';
import type { PoolMember } from '../records';
import { assistantsOf } from './assistants';
import { digestOf, markRead } from './digest';

function toAssistantBody({ world }: Call, agent: AgentRecord, matched: number) {
  const pool = poolOf(world, agent.id);
  return {
    agent_id: agent.id,
    agent_name: agent.name,
    agent_avatar_url: agent.avatar_url,
    enabled: agent.schedule_enabled,
    pending_approval: countAwaiting(world, agent.id),
    total: pool.length,
    matched_total: matched,
    has_mailbox: canSend(world, agent),
    planning_active:
      isFilling(world, agent.id) ||
      isBatchRunning(world, agent.id) ||
      pool.some(({ started_at, plan, is_concluded }) => started_at && !plan?.steps.length && !is_concluded),
    target_profile_description:
      recordOrEmpty(agent.prompt_slots['prospect'])['target_profile_description'] ?? '',
  };
}

function listBody(call: Call) {
  const { world, me } = call;
  const assistants = assistantsOf(call);
  const state = (member: PoolMember) => memberStatusOf(world, member);
  // Companies that await the user come first, then the newest.
  const order = (a: PoolMember, b: PoolMember) =>
    Number(state(b) === 'pending_approval') - Number(state(a) === 'pending_approval') ||
    b.enrolled_at.localeCompare(a.enrolled_at) ||
    b.id - a.id;
  const pools = assistants.map((agent) => ({
    agent,
    found: poolOf(world, agent.id).filter(poolFilter(call)).toSorted(order),
  }));
  const all = pools.flatMap(({ found }) => found);
  const limit = call.number('per_agent_limit', 0);
  const page = pageOf(call, all, 20, 200);
  const displayedMembers = limit ? pools.flatMap(({ found }) => found.slice(0, limit)) : page.items;
  const counted = assistants.flatMap(({ id }) => poolOf(world, id).filter(poolFilter(call, 'pool_status')));
  const status_counts: Record<string, number> = {};
  for (const member of counted) status_counts[state(member)] = (status_counts[state(member)] ?? 0) + 1;
  const balance = spendablePoints(world, me);
  return {
    agents: pools.map(({ agent, found }) => toAssistantBody(call, agent, found.length)),
    items: displayedMembers.map((member) => toMemberBody(world, member)),
    total: all.length,
    status_counts,
    selectable_total: all.filter((member) => state(member) !== 'pending_outreach').length,
    prospect_total: companiesOf(world, me).filter(({ deleted_at }) => !deleted_at).length,
    points_hold_steps: assistants.reduce((sum, agent) => sum + countHeldForPoints(world, agent), 0),
    points_balance: balance,
    unread_reply_count: unreadReplies(call).length,
    has_more: !limit && page.page * page.page_size < all.length,
  };
}

export default routes((on) => {
  on.get('/outreach/workbench', (call) => ({ data: listBody(call) }));
  on.get('/outreach/workbench/today-plan', (call) => {
    const assistants = assistantsOf(call);
    const { work_date, yesterday_metrics, today_plan } = digestOf(call, assistants);
    return {
      data: {
        work_date,
        totals: yesterday_metrics,
        sections: today_plan.sections,
        agents: assistants.map((agent) => ({
          agent_id: agent.id,
          latest: { agent_id: agent.id, ...digestOf(call, [agent]) },
        })),
      },
    };
  });
  on.get('/agents/:id/outreach-digest', (call) => {
    const agent = agentOf(call);
    return { data: { agent_id: agent.id, ...digestOf(call, [agent]) } };
  });
  on.post('/agents/:id/outreach-digest/today-plan/read', (call) => {
    const section_key = call.text('section_key');
    markRead(call, agentOf(call), section_key, call.text('content_hash'));
    return { data: { section_key } };
  });
  on.get('/agents/outreach/overview-metrics', (call) => ({
    data: {
      running_assistants: assistantsOf(call).filter(({ schedule_enabled }) => schedule_enabled).length,
    },
  }));
});
