import { defineJob, findOr404, HttpError, recordOrEmpty, routes, SECOND } from '../../core';
import type { Call, World } from '../../core';
import { addAgent } from '../../agents/change';
import { agents } from '../../agents/seed';
import { hasKnowledgeBase } from '../../knowledge-base/knowledge-base';
import { isBuilding } from '../../knowledge-base/build/start';
import type { ProspectCompany } from '../../prospects/records';
import { tradeOf } from '../../trade/trade';
import { uniqueAssistantName } from '../unique-assistant-name';
import { canSend, mailboxesOf } from '../mailboxes';
import { companiesFor, reachableBuyers, reachableCompanies } from '../pool/fill';
import { addToPool } from '../pool/members';
import { DETAILS_MISSING } from '../pool/reviews';
import { canWriteMails } from '../pool/write-plan';
import { poolTierOf } from '../pool-tier';

interface QuickStart {
  user_id: string;
  key: string;
  body: Record<string, unknown>;
  agent_id?: number;
  enrolled?: number;
}
/** Companies are planned one after another, so that the workbench visibly fills. */
const PLAN_INTERVAL = 4 * SECOND;

/** The companies to which the new assistant writes: those that the user has picked, else those that fit. */
function selectCompanies(world: World, user_id: string, body: QuickStart['body']): ProspectCompany[] {
  const { company_basic_ids: ids, pool_capacity } = body;
  const picked = Array.isArray(ids) ? ids.map(Number) : [];
  const companies = picked.length
    ? reachableCompanies(world, user_id).filter(({ id }) => picked.includes(id))
    : companiesFor(world, { user_id, prompt_slots: recordOrEmpty(body['prompt_slots']) });
  return companies.slice(0, Number(pool_capacity) || 50);
}

export const creationJob = defineJob<QuickStart>('outreach-quick-start', {
  stages: { creating_agent: 2 * SECOND, matching_prospects: 2 * SECOND, generating_plans: SECOND },
  finish(world, job, { at }) {
    const { body, user_id } = job;
    const agent = addAgent(world, {
      user_id,
      agent_type: 'linkedin_outreach',
      name: String(body['name']),
      avatar_url: typeof body['avatar_url'] === 'string' ? body['avatar_url'] : null,
      prompt_slots: recordOrEmpty(body['prompt_slots']),
      schedule_enabled: true,
      schedule_cron: '0 9 * * 1-5',
    });
    const selectedCompanies = selectCompanies(world, user_id, body);
    for (const [index, company] of selectedCompanies.entries())
      addToPool(world, agent, company).started_at = new Date(at + index * PLAN_INTERVAL).toISOString();
    Object.assign(job, { agent_id: agent.id, enrolled: selectedCompanies.length });
  },
});

function startCreation(call: Call) {
  const key = call.text('idempotency_key');
  const existing = creationJob
    .all(call.world)
    .find(({ data }) => data.user_id === call.me && data.key === key && key);
  if (existing) return { data: { job_id: String(existing.id) } };
  if (!call.text('name')) throw new HttpError(400, '请填写助手名称');
  if (!call.text('target_profile_description')) throw new HttpError(400, '请填写触达目标画像');
  const companies = selectCompanies(call.world, call.me, call.body);
  // Without any customers the assistant is created; the workbench then offers to search for some.
  if (!companies.length && reachableBuyers(call.world, call.me).length)
    throw new HttpError(400, '公海里没有符合目标画像的公司。请放宽国家或规模，或先在对话里找客户。');
  const prompt_slots = recordOrEmpty(call.body['prompt_slots']);
  if (companies.length && !canWriteMails({ prompt_slots }, tradeOf(call.world, call.me)))
    throw new HttpError(400, DETAILS_MISSING);
  const { id } = creationJob.start(call.world, { user_id: call.me, key, body: call.body });
  return { data: { job_id: String(id) } };
}

export default routes((on) => {
  on.get('/outreach/quick-start/readiness', (call) => {
    const { world, me } = call;
    const kb_ready = hasKnowledgeBase(world, me);
    const accounts = mailboxesOf(world, me).filter(({ status }) => status !== 'DISCONNECTED');
    return {
      data: {
        kb_ready,
        kb_building: isBuilding(world, me),
        kb_reason: kb_ready ? '' : '还没有企业档案',
        eligible_prospect_count: reachableBuyers(world, me).length,
        email_accounts: accounts.map(({ id, email_address, status }) => ({
          id,
          email_address,
          status,
          operational: status === 'OK',
        })),
        pool_tier: poolTierOf(call),
        default_agent_name: uniqueAssistantName(call, '我的触达助手'),
        default_email_account_id: accounts.find(({ status }) => status === 'OK')?.id ?? null,
      },
    };
  });
  on.post('/outreach/agents/quick-start', startCreation);
  on.get('/outreach/agents/quick-start/:job', (call) => {
    const mine = creationJob.all(call.world).filter(({ data }) => data.user_id === call.me);
    const { done, stage, data } = findOr404(mine, call.params['job'], '任务不存在');
    const agent = call.world.byId(agents, data.agent_id);
    return {
      data: {
        status: done ? 'succeeded' : 'running',
        step: done ? 'completed' : stage,
        agent_id: data.agent_id ?? null,
        result: done
          ? {
              enrolled_count: data.enrolled ?? 0,
              planning_started: (data.enrolled ?? 0) > 0,
              needs_mailbox: !agent || !canSend(call.world, agent),
            }
          : null,
        error_message: null,
      },
    };
  });
});
