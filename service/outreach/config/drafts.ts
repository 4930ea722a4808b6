import { emailStep as step } from '../../agents/email-step';
import { defineJob, escapeHtml, findOr404, HttpError, recordOrEmpty, routes, SECOND } from '../../core';
import type { Call } from '../../core';
import { agentOf } from '../../agents/visible';
import { hasKnowledgeBase } from '../../knowledge-base/knowledge-base';
import type { ProspectCompany } from '../../prospects/records';
import { companiesOf } from '../../prospects/seed';
import { countryName, findMarkets } from '../../prospects/markets';
import { mayBuy, tradeOf, type Trade } from '../../trade/trade';
import { mailboxesOf } from '../mailboxes';
import { uniqueAssistantName } from '../unique-assistant-name';

/** The mails that the assistant suggests. */
const suggestedSteps = ({ goods: [{ name }] }: Trade) => [
  step(1, '介绍自己', 'professional', [`点名客户在售的${name}`, '问能不能发照片和价格'], ['不超过 120 词']),
  step(2, '按用量报价', 'friendly', ['问平时采购的产品和数量', '问下一次采购的时间'], ['不超过 150 词']),
  step(3, '最后一次提醒', 'concise', ['可以发报价', '只需简单回复'], ['不超过 80 词']),
];

/** The companies that the user has picked, else those that may buy his goods; all from these groups, if there are any. */
function companiesIn(call: Call, group_ids: number[], picked: number[] = []): ProspectCompany[] {
  const trade = tradeOf(call.world, call.me);
  return companiesOf(call.world, call.me).filter(
    (company) =>
      !company.deleted_at &&
      (!group_ids.length || group_ids.includes(company.sea_group_id ?? 0)) &&
      (picked.length ? picked.includes(company.id) : mayBuy(trade, company)),
  );
}

/** Describes buyers of the user's goods in the countries of the given companies, and in his usual markets. */
function describeBuyers(call: Call, companies: readonly ProspectCompany[]): string {
  const { goods, markets, isUnknown } = tradeOf(call.world, call.me);
  const places = new Set([
    ...companies.map(({ country_code }) => countryName(country_code)).filter(Boolean),
    ...markets.map(({ name }) => name),
  ]);
  const trade = isUnknown ? '' : `经营${goods[0].name}`;
  return `在${[...places].slice(0, 5).join('、') || '欧洲'}${trade}的进口商和批发商，有采购负责人的邮箱。`;
}

/** Long enough that each of the three stages is visible. */
const configJob = defineJob<{ user_id: string; draft: object }>('outreach-config', {
  stages: { reading: 3 * SECOND, analysing: 3 * SECOND, writing: 3 * SECOND },
});
const profileJob = defineJob<{ user_id: string; profile: string }>('outreach-profile', {
  stages: { writing: 4 * SECOND },
});

/** Drafts a configuration for the companies or groups that the user has selected. */
function draftConfiguration(call: Call) {
  const isFromKb = call.text('source') === 'kb';
  if (isFromKb && !hasKnowledgeBase(call.world, call.me))
    throw new HttpError(409, '还没有企业档案，请先完成建立企业档案');
  const trade = tradeOf(call.world, call.me);
  const sea_group_ids = call.list('sea_group_ids').map(Number);
  const company_basic_ids = call.list('company_basic_ids').map(Number);
  const selected = companiesIn(call, sea_group_ids, company_basic_ids);
  return {
    source: isFromKb ? 'kb' : 'prospects',
    source_label: isFromKb ? '依据：企业档案' : '依据：当前潜客',
    agent_name: call.text('agent_name') || uniqueAssistantName(call, `${trade.goods[0].name}触达`),
    email_account_id: call.number('email_account_id', 0) || null,
    target_profile_description: describeBuyers(call, selected),
    exclude_rules: '同行工厂、货代、已经成交的客户',
    signature: signature(call),
    execution_mode: 'semi_auto',
    workdays: [1, 2, 3, 4, 5],
    work_hours: '09:00-18:00',
    timezone: 'Asia/Shanghai',
    pool_capacity: 50,
    sea_group_ids,
    company_basic_ids,
    email_steps: suggestedSteps(trade),
    company: { company_name: trade.company },
    sender: { sender_name: trade.sender, sender_title: '', value_props: trade.strengths },
    copy_policy: { talking_hooks: ['交期', '认证'], send_preferences: [], send_prohibitions: ['不报价'] },
    sample_count: isFromKb ? 0 : Math.min(20, selected.length),
  };
}

/** Names the sender and his company, else the address of the selected mailbox; empty if there is none. */
function signature(call: Call): string {
  const trade = tradeOf(call.world, call.me);
  const name = call.text('sender_name') || trade.sender;
  const names = [name, call.text('sender_title'), call.text('company_name') || trade.company].filter(Boolean);
  const mailbox = mailboxesOf(call.world, call.me).find(
    ({ id }) => id === call.number('email_account_id', 0),
  );
  const lines = names.length || !mailbox ? names : [mailbox.email_address];
  return lines.length ? `<p>${lines.map(escapeHtml).join('<br>')}</p>` : '';
}

/** Drafts a configuration from the knowledge base. The `reason` of an error selects the text that the client shows. */
function draftFromKnowledgeBase(call: Call) {
  if (!hasKnowledgeBase(call.world, call.me))
    throw new HttpError(409, '还没有企业档案', 409, { reason: 'no_binding' });
  const trade = tradeOf(call.world, call.me);
  const prospect = recordOrEmpty(recordOrEmpty(call.body['prompt_slots'])['prospect']);
  return {
    data: {
      patch: {
        prospect: {
          sea_group_ids: prospect['sea_group_ids'] ?? [],
          target_profile_description: describeBuyers(call, companiesIn(call, [])),
          // Targeting uses lower-case country codes.
          targeting: {
            mode: 'profile',
            countries: findMarkets('美国、德国').map(({ code }) => code.toLowerCase()),
            company_types: ['批发商'],
            contact_requirements: ['email_verified', 'procurement'],
          },
        },
        email: {
          signature: signature(call),
          email_designer: { authoring_mode: 'points', steps: suggestedSteps(trade) },
        },
      },
      truncated: false,
    },
  };
}

const signatureResponse = (call: Call) => ({ data: { html: signature(call) } });

export default routes((on) => {
  on.post('/outreach/agents/config:generate', (call) => {
    const { id } = configJob.start(call.world, { user_id: call.me, draft: draftConfiguration(call) });
    return { data: { job_id: String(id) } };
  });
  on.get('/outreach/agents/config:generate/status', (call) => {
    const jobs = configJob.all(call.world).filter(({ data }) => data.user_id === call.me);
    const job = findOr404(jobs, call.query.get('job_id'), '任务不存在');
    if (!job.done) return { data: { status: 'running', step: job.stage } };
    return { data: { status: 'done', draft: job.data.draft, error: null } };
  });
  on.post('/outreach/agents/:id/profile:generate', (call) => {
    agentOf(call);
    const profile = describeBuyers(call, companiesIn(call, call.list('sea_group_ids').map(Number)));
    return { data: { job_id: String(profileJob.start(call.world, { user_id: call.me, profile }).id) } };
  });
  on.get('/outreach/agents/:id/profile:generate/status', (call) => {
    const jobs = profileJob.all(call.world).filter(({ data }) => data.user_id === call.me);
    const job = findOr404(jobs, call.query.get('job_id'), '任务不存在');
    if (!job.done) return { data: { status: 'running' } };
    return { data: { status: 'done', target_profile_description: job.data.profile, error: null } };
  });
  on.post('/outreach/agents/signature:generate', signatureResponse);
  on.post('/outreach/agents/:id/signature:generate', signatureResponse);
  on.post('/agents/outreach/preferences/kb-draft', draftFromKnowledgeBase);
});
