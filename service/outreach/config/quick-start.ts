import { recordOrEmpty } from '../../agents/merge';
import { addAgent } from '../../agents/change';
import { agents } from '../../agents/seed';
import { HttpError } from '../../core/responses';
import type { Call } from '../../core/call';
import { SECOND } from '../../core/clock';
import { defineJob } from '../../core/jobs';
import { findOr404 } from '../../core/resource';
import type { Routes } from '../../core/router';
import type { World } from '../../core/world';
import { hasKnowledgeBase } from '../../knowledge-base/knowledge-base';
import { isBuilding } from '../../knowledge-base/build/start';
import type { ProspectCompany } from '../../prospects/records';
import { companiesOf } from '../../prospects/seed';
import { uniqueAssistantName } from '../unique-assistant-name';
import { canSend, mailboxesOf } from '../mailboxes';
import { addToPool } from '../pool/members';
import { reachableContacts } from '../pool/reachable-contacts';
import { tradeOf } from '../../trade/trade';
import { missingName } from '../texts/missing-names';
import { targetProfileOf } from '../pool/target-profile';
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

const eligibleCompanies = (world: World, user_id: string) =>
  companiesOf(world, user_id).filter(
    (company) => !company.deleted_at && !company.outreach_agent_id && reachableContacts(company).length > 0,
  );

/** The companies to which the new assistant writes. */
function selectCompanies(world: World, user_id: string, body: QuickStart['body']): ProspectCompany[] {
  const ids = (name: string) => (Array.isArray(body[name]) ? body[name].map(Number) : []);
  const [groups, companies] = [ids('sea_group_ids'), ids('company_basic_ids')];
  const { goods, isExample } = tradeOf(world, user_id);
  const isTarget = targetProfileOf(
    { prompt_slots: recordOrEmpty(body['prompt_slots']) },
    isExample ? [] : goods,
  );
  return (
    eligibleCompanies(world, user_id)
      // Companies that the user picked one by one join in any case.
      .filter((company) => (companies.length ? companies.includes(company.id) : isTarget(company)))
      .filter(({ sea_group_id }) => !groups.length || groups.includes(sea_group_id ?? 0))
      .slice(0, Number(body['pool_capacity']) || 50)
  );
}

const creationJob = defineJob<QuickStart>('outreach-quick-start', {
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
  const prompt_slots = recordOrEmpty(call.body['prompt_slots']);
  const companies = selectCompanies(call.world, call.me, call.body);
  const question = missingName(call.world, { user_id: call.me, prompt_slots }, companies);
  if (question) throw new HttpError(400, question);
  const { id } = creationJob.start(call.world, { user_id: call.me, key, body: call.body });
  return { data: { job_id: String(id) } };
}

export function quickStartRoutes(on: Routes): void {
  on.get('/outreach/quick-start/readiness', (call) => {
    const { world, me } = call;
    const kb_ready = hasKnowledgeBase(world, me);
    const accounts = mailboxesOf(world, me).filter(({ status }) => status !== 'DISCONNECTED');
    return {
      data: {
        kb_ready,
        kb_building: isBuilding(world, me),
        kb_reason: kb_ready ? '' : '还没有企业档案',
        eligible_prospect_count: eligibleCompanies(world, me).length,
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
    const agent = call.world.get(agents).find(({ id }) => id === data.agent_id);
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
}
