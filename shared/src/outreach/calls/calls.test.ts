import { expect, test } from 'vitest';
import { ensureDemoOutreachAgent } from '@/agents/calls/agents';
import type { ApiResult } from '@/core/http';
import { poolOf } from '../../../../service/outreach/pool/members';
import { testService } from '../../../../service/testing';
import { buildDefaultOutreachPromptSlots } from '../model/default-form';
import * as drafts from './drafts';
import * as members from './members';
import * as pool from './pool';
import * as quickStart from './quick-start';
import * as results from './results';
import * as reviews from './reviews';
import * as workbench from './workbench';

const service = testService({ as: 'complete' });
const company = () => poolOf(service.world, 21)[10]!.company_basic_id;
/** Returns the arguments for deciding about an open review. */
async function review(): Promise<[agentId: number, reviewId: number, companyIds: number[]]> {
  const { data } = await workbench.getOutreachWorkbench({ agentIds: [21], pageSize: 200 });
  const { items } = data as { items: { company_basic_id: number; reviews?: { id: number }[] }[] };
  const { company_basic_id, reviews: open } = items.find((item) => item.reviews?.length)!;
  return [21, open![0]!.id, [company_basic_id]];
}
const job = async (start: Promise<ApiResult<{ job_id: string }>>) =>
  ((await start).data as { job_id: string }).job_id;
const { email, company: seller, sender, copy_policy } = buildDefaultOutreachPromptSlots();

test.each<[string, () => Promise<ApiResult>, object]>([
  ['workbench', () => workbench.getOutreachWorkbench(), { agents: expect.any(Array) }],
  ['plan of the day', () => workbench.getOutreachWorkbenchTodayPlan([21]), { sections: expect.any(Array) }],
  ['digest', () => workbench.getOutreachDigest(21), { agent_id: 21 }],
  [
    'plan that was read',
    () => workbench.markOutreachTodayPlanRead(21, { section_key: 'handoff', content_hash: '1' }),
    { data: { section_key: 'handoff' } },
  ],
  ['overview', () => workbench.getOutreachListOverviewMetrics(), { running_assistants: 3 }],
  ['company', () => members.getOutreachPoolMemberDetail(21, company()), { in_pool: true }],
  ['pause', () => members.pauseOutreachPoolMember(21, company()), { pool_status: 'paused' }],
  ['resumption', () => members.resumeOutreachPoolMember(21, company()), { in_pool: true }],
  ['takeover', () => members.takeOutreachHumanTakeover(21, company()), { in_pool: false }],
  ['return', () => members.returnOutreachToSea(21, { company_basic_id: company() }, ' '), { in_pool: false }],
  [
    'chat about a plan',
    () => members.openOutreachRevisionChat(21, company()),
    { chat_id: expect.any(Number) },
  ],
  ['chat about settings', () => members.openOutreachConfigChat(21), { chat_id: expect.any(Number) }],
  [
    'status of companies',
    () => pool.setOutreachPoolProspectStatus(21, [company()], 'paused'),
    { data: [{}] },
  ],
  ['confirmed review', async () => reviews.confirmAgentReview(...(await review())), { review: {} }],
  ['rejected review', async () => reviews.rejectAgentReview(...(await review())), { review: {} }],
  ['replacement', () => reviews.getPoolFillReplaceStatus(21, '1'), { status: 'done' }],
  ['sent mails', () => results.listOutreachEmailRecords({ status: 'replied' }), { items: expect.any(Array) }],
  ['unread replies', () => results.markOutreachEmailRepliesRead({ markAll: true }), { unread_count: 0 }],
  ['dashboard', () => results.getOutreachDashboardV2({ agentIds: [21] }), { kpis: expect.any(Array) }],
  [
    'dashboard of one assistant',
    () => results.getOutreachDashboard(21, { period: 'last_30_days' }),
    { kpi: expect.any(Object) },
  ],
  [
    'companies of that dashboard',
    () => results.getOutreachDashboardCompanies(21, {}),
    { items: expect.any(Array) },
  ],
  ['demo assistant', () => ensureDemoOutreachAgent(), { created: false }],
  ['export', () => results.exportOutreachDashboardV2({}, 'emails'), { mime: 'text/csv' }],
  ['readiness', () => quickStart.getOutreachQuickStartReadiness(), { kb_ready: true }],
  [
    'generated signature',
    () => drafts.generateOutreachSignature({ senderName: 'Lin' }, 21),
    { html: expect.any(String) },
  ],
  ['rendered signature', () => drafts.renderOutreachSignature('<p>a</p>'), { plain_text: 'a' }],
  [
    'generation of settings',
    async () =>
      drafts.getOutreachConfigGenerateStatus(
        await job(drafts.startOutreachConfigGenerate({ source: 'prospects' })),
      ),
    { status: 'running' },
  ],
  [
    'generation of a target profile',
    async () =>
      drafts.getOutreachProfileGenerateStatus(21, await job(drafts.startOutreachProfileGenerate(21))),
    { status: 'running' },
  ],
  [
    'preview of a mail',
    () =>
      drafts.previewOutreachEmail({
        step: email.email_designer.steps[0]!,
        signature: '',
        company: seller,
        sender,
        copy_policy,
        targeting_mode: 'profile',
        target_products: [],
        target_profile_description: '',
        email_kind: 'first',
        variant: 0,
      }),
    { body_text: expect.any(String) },
  ],
])('returns data: %s', async (_, request, data) => expect(await request()).toMatchObject({ data }));

test('reads the readiness without an unreadable mailbox', async () => {
  const data = { kb_ready: true, email_accounts: [null, { operational: true }] };
  service.faults.add({ path: '/outreach/quick-start/readiness', body: { data } });
  expect(await quickStart.getOutreachQuickStartReadiness()).toMatchObject({
    data: { email_accounts: [{ operational: true }] },
  });
});

test('counts that the dashboard omits are 0', async () => {
  const data = { kpis: [], timing: { buckets: [{ label: '0–1' }] } };
  service.faults.add({ path: '/outreach/dashboard', body: { data } });
  expect(await results.getOutreachDashboardV2({})).toMatchObject({
    data: { timing: { buckets: [{ label: '0–1', open: 0, reply: 0 }] } },
  });
});

test('drafts a form from the knowledge base, or returns the reason for the failure', async () => {
  const form = { prompt_slots: buildDefaultOutreachPromptSlots(), name: '' };
  expect(await drafts.draftOutreachConfigFromKb(form)).toMatchObject({ data: { truncated: false } });
  service.signIn('newcomer');
  const refused = await drafts.draftOutreachConfigFromKb(form);
  expect(drafts.readKbDraftFailureReason(refused.data)).toBe('no_binding');
});

test.each<[string, () => Promise<ApiResult>]>([
  ['reviews/:id/confirm', async () => reviews.confirmAgentReview(...(await review()))],
  ['reviews/:id/reject', async () => reviews.rejectAgentReview(...(await review()))],
  ['outreach-pool/members/:id/pause', () => members.pauseOutreachPoolMember(21, company())],
  [
    'outreach-pool/members/:id/resume',
    async () => {
      await members.pauseOutreachPoolMember(21, company());
      return members.resumeOutreachPoolMember(21, company());
    },
  ],
  ['outreach-pool/members/:id/human-takeover', () => members.takeOutreachHumanTakeover(21, company())],
  [
    'outreach-pool/members/:id/return-to-sea',
    () => members.returnOutreachToSea(21, { company_basic_id: company() }, ''),
  ],
])('a lost request fails, but one whose response was lost succeeds: %s', async (action, call) => {
  const path = `/agents/21/${action}`;
  service.faults.add({ path, offline: true, times: 1 });
  expect((await call()).error).toBeTruthy();
  service.faults.add({ path, cutAfter: 0, times: 1 });
  expect((await call()).error).toBeUndefined();
});

test.each([
  ['confirm', reviews.confirmAgentReview],
  ['reject', reviews.rejectAgentReview],
])('%ss a proposal only for the given companies', async (decision, decide) => {
  const [agentId, id, company_basic_ids] = await review();
  await decide(agentId, id, company_basic_ids);
  expect(service.sent(`POST /agents/${agentId}/reviews/${id}/${decision}`)).toEqual([{ company_basic_ids }]);
});

test('does not return a customer to 公海 whom a colleague has taken over', async () => {
  const id = company();
  await members.takeOutreachHumanTakeover(21, id);
  expect((await members.returnOutreachToSea(21, { company_basic_id: id }, '')).error).toBe(
    '该公司已不在触达池中',
  );
  expect(service.sent(`POST /agents/21/outreach-pool/members/${id}/return-to-sea`)).toEqual([]);
});

test('drops only invalid and repeated records from the board', async () => {
  const step = { step_key: 's', subject: 2026 };
  const repeated = { company_basic_id: 2, agent: { agent_id: 22 }, reviews: [{ id: 'r-7' }, {}] };
  const items = [
    null,
    { company_basic_id: '1', reviews: null, plan: { steps: [null, step] } },
    { domain: 'a.example' },
    repeated,
    repeated,
  ];
  const agents = [{ agent_id: 21, agent_name: null }, null];
  const data = { agents, items, total: null, status_counts: null };
  service.faults.add({ path: '/outreach/workbench', body: { data } });
  expect(await workbench.getOutreachWorkbench()).toEqual({
    status: 200,
    data: {
      total: 0,
      agents: [{ agent_id: 21, agent_name: '', pending_approval: 0, total: 0 }],
      items: [
        { company_basic_id: 1, plan: { steps: [{ step_key: 's', subject: '2026' }] } },
        { company_basic_id: 2, agent_id: 22, agent: { agent_id: 22 }, reviews: [{ id: 'r-7' }] },
      ],
    },
  });
});

test('companies and plans without an id belong to the only requested assistant', async () => {
  const items = [{ company_basic_id: 1, plan: { steps: [] } }];
  service.faults.add({ path: '/outreach/workbench', body: { data: { items } } });
  const ids = { company_basic_id: 1, agent_id: 21 };
  expect(await workbench.getOutreachWorkbench({ agentIds: [21] })).toMatchObject({
    data: { items: [{ ...ids, plan: ids }] },
  });
});

test('reads a board without lists, and a plan of the day with an incomplete section', async () => {
  service.faults.add({ path: '/outreach/workbench', body: { data: { total: 0, items: null } } });
  expect(await workbench.getOutreachWorkbench()).toMatchObject({ data: { agents: [], items: [] } });
  const sections = [{ key: 'handoff', title: null }, null];
  service.faults.add({ path: '/outreach/workbench/today-plan', body: { data: { sections } } });
  expect(await workbench.getOutreachWorkbenchTodayPlan()).toMatchObject({
    data: { sections: [{ title: '', count: 0 }] },
  });
});
