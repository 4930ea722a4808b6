import type { AcquisitionAgent, AgentPromptSlots } from '@/agents/model/record';
import type { OutreachPoolMember } from '@/outreach/model/member';
import type { OutreachPlanCard } from '@/outreach/model/plan';
import { ACCOUNTS, type AccountName } from '../../../../../service/account/seed';
import { agents as assistants } from '../../../../../service/agents/seed';
import { checkTasks, sheetUploads } from '../../../../../service/background-check/seed';
import { realClock } from '../../../../../service/core/clock';
import { invitationCodeOf } from '../../../../../service/credit/invitation-code';
import { orders } from '../../../../../service/credit/orders';
import { kbTasks, kbUploads } from '../../../../../service/knowledge-base/seed';
import { addToPool, poolOf } from '../../../../../service/outreach/pool/members';
import { companies } from '../../../../../service/prospects/seed';
import { feedbacks } from '../../../../../service/shell/seed';
import { testService } from '../../../../../service/testing';
import type { ApiResult } from '../api-result';

export const service = testService({ as: 'complete', clock: realClock() });
const ME = ACCOUNTS.complete.user_id;

interface Change {
  /** Makes the change as its screen does. Imports the modules at each call, since a reload of the page replaces them. */
  make: () => Promise<Pick<ApiResult, 'error'>>;
  as?: AccountName;
  prepare?: () => void;
  /** How often the change was made. Needed if its requests may be sent again; by default, each accepted one counts. */
  count?: () => number;
}

export const countRequests = () =>
  service.requests.filter(({ method, status }) => method !== 'GET' && status < 300).length;

const file = () => new File(['公司名称\nNordlicht GmbH'], '名单.csv', { lastModified: 1, type: 'text/csv' });
const email = 'late@lanche.example';
const countFeedbacks = () => service.world.get(feedbacks).length;
const countOrders = () => service.world.get(orders).length;
const countTasks = () => service.world.get(kbTasks).length;
/** For changes that only set a value: sending them again changes nothing, so all requests count as one. */
const countAsOne = () => Math.min(1, countRequests());

const agents = () => import('@/agents/calls/agents');
const knowledgeBase = () => import('@/knowledge-base/api/client');
const payment = () => import('@/credit/payment/api');
const members = () => import('@/outreach/calls/members');
const team = () => import('@/team/api');
const ORGANIZATION = 501;
const COLLEAGUE = 'u-colleague-1';
const NOT_IN_A_POOL = 9001;

/** The plan of a company of assistant 21 that has not replied; mails to the others are not sent. */
async function planWith(has: (plan: OutreachPlanCard) => boolean): Promise<OutreachPlanCard> {
  const { getWholeOutreachPool } = await import('@/outreach/calls/pool');
  const { hasReplied } = await import('@/outreach/calls/members');
  const pool = (await getWholeOutreachPool(21)).data as OutreachPoolMember[];
  const plans = pool.flatMap((member) =>
    hasReplied(member) ? [] : ((member.plan as OutreachPlanCard | null) ?? []),
  );
  return plans.find(has)!;
}
const withStep = (status: string) => (plan: OutreachPlanCard) =>
  plan.all_steps?.some((step) => step.status === status) === true && plan.kind === 'step';
const stepOf = ({ all_steps = [] }: OutreachPlanCard, status: string) =>
  all_steps.find((step) => step.status === status) ?? {};

const approveCard = async (plan: OutreachPlanCard) =>
  (await import('@/outreach/approval/approve')).approvePlanApprovalCard(plan);
/** Messages of a chat that has an older link and an older favourite, which must not count as the new ones. */
async function messageIds(): Promise<number[]> {
  const { apiCall } = await import('../api-call');
  const { data } = await apiCall<{ data: { id: number }[] }>('/chats/101/messages');
  return (data as { data: { id: number }[] }).data.map(({ id }) => id);
}

/** The changes that must not be made twice, by the name of the function that sends them. */
export const CHANGES: Record<string, Change> = {
  updateAgent: { make: async () => (await agents()).updateAgent(21, { name: '改名' }), count: countAsOne },
  copyAgent: { make: async () => (await agents()).copyAgent(21, 'linkedin_outreach', ME) },
  createChat: {
    async make() {
      const { requestChat } = await import('@/agents/state/agent-chat');
      const { withChat } = await import('@/agents/model/run-chat');
      const agent = (await (await agents()).getAgent<AgentPromptSlots>(8)).data as AcquisitionAgent;
      return requestChat(withChat(agent, null));
    },
  },
  changeSchedule: {
    make: async () => (await agents()).patchAgentSchedule(21, { schedule_cron: '5 9 * * 1' }),
  },
  changeTask: {
    async make() {
      const task = service.world
        .get(checkTasks)
        .find(({ user_id, source }) => user_id === ME && source === 'card');
      const { confirmBackgroundCheckTask } = await import('@/bgcheck/api');
      return confirmBackgroundCheckTask(task?.id ?? 0, [{ company_name: 'Nordlicht GmbH' }]);
    },
    count: () =>
      service.world
        .get(checkTasks)
        .filter(({ to_confirm, items }) => !to_confirm && items[0]?.company_name === 'Nordlicht GmbH').length,
  },
  uploadBackgroundCheckSheet: {
    make: async () => (await import('@/bgcheck/api')).uploadBackgroundCheckSheet(file()),
    count: () => service.world.get(sheetUploads).length,
  },
  storePolicy: {
    make: async () =>
      (await import('@/chat/composer/charging-policy')).storePolicy(101, 'contacts', 'approve'),
    count: countAsOne,
  },
  claimMemberGift: {
    make: async () => (await import('@/chat/landing/gift/api')).claimMemberGift(),
    as: 'nopoints',
  },
  sendFeedback: {
    make: async () =>
      (await import('@/chat/window/bubble/actions/message-api')).sendFeedback('1', {
        type: 'LIKE',
        tag: 'OTHER',
      }),
    count: countFeedbacks,
  },
  submitProductFeedback: {
    make: async () =>
      (await import('@/feedback/api')).submitProductFeedback({
        source: 'chat',
        scene: 'chat',
        rating: 5,
        tags: [],
        kb_used: false,
      }),
    count: countFeedbacks,
  },
  submitResidentFeedback: {
    make: async () =>
      (await import('@/feedback/api')).submitResidentFeedback({ type: '体验', description: '列表太慢了' }),
    count: countFeedbacks,
  },
  rateReport: {
    make: async () => (await import('@/knowledge-base/report/read-report-file')).rateReport(7, 'LIKE'),
    count: countFeedbacks,
  },
  activateInvitationReward: {
    make: async () =>
      (await import('@/credit/invitation/api')).activateInvitationReward(
        invitationCodeOf(ACCOUNTS.many.user_id),
      ),
    as: 'newcomer',
  },
  createRechargePackagePay: {
    async make() {
      const { createOrder, getRechargePackages } = await payment();
      const packages = (await getRechargePackages()).data as { items: { package_code: string }[] };
      const packageCode = packages.items[0]?.package_code ?? '';
      return createOrder({ kind: 'points', packageCode, count: 1 }, 'alipay');
    },
    count: countOrders,
  },
  createRechargeMemberSubscribePay: {
    make: async () =>
      (await payment()).createOrder({ kind: 'member', memberKey: 'basic_monthly', way: 'single' }, 'wechat'),
    as: 'newcomer',
    count: countOrders,
  },
  createWechatMonthlyContractOrder: {
    make: async () =>
      (await payment()).createOrder(
        { kind: 'member', memberKey: 'basic_monthly', way: 'contract' },
        'wechat',
      ),
    as: 'newcomer',
    count: countOrders,
  },
  terminateWechatSubscription: {
    make: async () => (await import('@/credit/wechat-subscription')).cancelWechatSubscription(),
  },
  buildKnowledgeBase: {
    make: async () => (await knowledgeBase()).buildKnowledgeBase('acme.example'),
    as: 'newcomer',
  },
  rebuildKnowledgeBase: { make: async () => (await knowledgeBase()).rebuildKnowledgeBase('acme.example') },
  rebuildKnowledgeBaseFromFilesWithProgress: {
    make: async () =>
      (await import('@/knowledge-base/api/uploads')).rebuildKnowledgeBaseFromFilesWithProgress([file()]),
  },
  enrichKnowledgeBase: {
    prepare() {
      const files = [
        { path: '价格表.txt', mime: 'text/plain', content: new TextEncoder().encode('6.10 USD') },
      ];
      service.world
        .get(kbUploads)
        .push({ id: 'upload-1', user_id: ME, created_at: service.world.time(), files });
    },
    make: async () => (await knowledgeBase()).enrichKnowledgeBase('upload-1'),
    count: countTasks,
  },
  addKnowledgeBaseSite: { make: async () => (await knowledgeBase()).addKnowledgeBaseSite('shop2.example') },
  createEmailAccount: {
    make: async () =>
      (await import('@/mailbox/api')).createEmailAccount({
        email_provider_id: 1,
        email,
        imap_username: email,
        imap_secret: 'secret',
      }),
  },
  connectOutreachEmailAccount: {
    make: async () =>
      (await import('@/outreach/calls/accounts')).connectOutreachEmailAccount({
        email_address: email,
        imap_host: 'imap.lanche.example',
        imap_port: 993,
        imap_user: email,
        imap_password: 'secret',
        imap_encryption: 'SSL',
        smtp_host: 'smtp.lanche.example',
        smtp_port: 465,
        smtp_user: email,
        smtp_password: 'secret',
      }),
  },
  createMessageFavorites: {
    make: async () =>
      (await import('@/navigation/api')).createMessageFavorites(await messageIds(), '收藏', 101),
  },
  createMessageSharing: {
    make: async () =>
      (await import('@/team/sharing/api')).createMessageSharing('分享', await messageIds(), 101),
  },
  generatePoolFillReview: {
    make: async () => (await import('@/outreach/calls/batches')).generatePoolFillReview(21),
  },
  batchStartOutreachWorkflow: {
    prepare() {
      const assistant = service.world.get(assistants).find(({ id }) => id === 21);
      const company = service.world.get(companies).find(({ id }) => id === NOT_IN_A_POOL);
      if (assistant && company) addToPool(service.world, assistant, company);
    },
    async make() {
      const { startOutreachForCompanies } = await import('@/outreach/enrolment/start');
      const { failedCompanyIds, error } = await startOutreachForCompanies(21, [NOT_IN_A_POOL]);
      return failedCompanyIds.length ? { error } : {};
    },
    // A started company gets its plan later, so a lost request is sent again; the service starts each company once.
    count: () =>
      poolOf(service.world, 21).filter(
        ({ company_basic_id, started_at }) => company_basic_id === NOT_IN_A_POOL && started_at,
      ).length,
  },
  runOutreachPoolBatch: {
    async make() {
      const { runOutreachPoolBatch } = await import('@/outreach/jobs/pool-batch');
      const company_basic_ids = poolOf(service.world, 21).map(({ company_basic_id: id }) => id);
      const { error } = await runOutreachPoolBatch(21, { action: 'send_now', company_basic_ids });
      return error ? { error } : {};
    },
    // The service recognizes a repeated request by its token.
    count: () =>
      new Set(
        service.requests
          .filter(({ method, path }) => method === 'POST' && path.endsWith('/outreach-pool/batch'))
          .map(({ query }) => new URLSearchParams(query).get('client_token')),
      ).size,
  },
  runMemberAction: {
    async make() {
      const { company_basic_id = 0 } = await planWith(withStep('AWAITING_APPROVAL'));
      return (await members()).pauseOutreachPoolMember(21, company_basic_id);
    },
  },
  signalOutreachConfirmPlan: {
    make: async () => approveCard(await planWith(({ kind }) => kind === 'plan')),
  },
  signalOutreachConfirmComplete: {
    make: async () => approveCard(await planWith(({ kind }) => kind === 'exit')),
  },
  signalOutreachApproveStep: {
    async make() {
      const plan = await planWith(withStep('AWAITING_APPROVAL'));
      const { approvePlanApprovalStep } = await import('@/outreach/approval/approve');
      return approvePlanApprovalStep(plan, stepOf(plan, 'AWAITING_APPROVAL'));
    },
  },
  signalOutreachRejectStep: {
    async make() {
      const plan = await planWith(withStep('AWAITING_APPROVAL'));
      const { cancelPlanApprovalStep } = await import('@/outreach/approval/cancel');
      return cancelPlanApprovalStep(plan, stepOf(plan, 'AWAITING_APPROVAL').step_key ?? '');
    },
  },
  signalOutreachSendStepNow: {
    async make() {
      const plan = await planWith(withStep('PENDING'));
      const { sendPlanApprovalStepNow } = await import('@/outreach/approval/send');
      return sendPlanApprovalStepNow(plan, stepOf(plan, 'PENDING').step_key ?? '');
    },
  },
  signalOutreachSendCardNow: {
    async make() {
      const { summarizeSendablePendingEmails } = await import('@/outreach/approval/sendable-mails');
      const { sendPlanApprovalCardNow } = await import('@/outreach/approval/send');
      // Who got a mail today is left out.
      const card = await planWith((plan) => summarizeSendablePendingEmails(plan).firstStepKeys.length > 0);
      return sendPlanApprovalCardNow(card);
    },
  },
  retryOutreachFailedStep: {
    async make() {
      const { workflow_id = '', company_basic_id = 0, ...plan } = await planWith(withStep('FAILED'));
      const { resend } = await import('@/outreach/results/overview/resend');
      const { step_key = '' } = stepOf(plan, 'FAILED');
      const { isSent, message } = await resend(workflow_id, step_key, 21, company_basic_id);
      return isSent ? {} : { error: message };
    },
  },
  updateProspectCompany: {
    make: async () =>
      (await import('@/prospects/data/calls/companies')).updateProspectCompany(
        9001,
        { industry: '灯具' },
        ({ industry }) => industry === '灯具',
      ),
  },
  startProspectCompanyImport: {
    make: async () => (await import('@/prospects/data/calls/import')).startProspectCompanyImport([file()]),
  },
  createProspectSeaGroup: {
    make: async () => (await import('@/prospects/data/calls/sea-groups')).createProspectSeaGroup('新分组'),
  },
  createProspectTag: {
    make: async () =>
      (await import('@/prospects/data/calls/tags')).createProspectTag({ name: '新标签', sort_order: 9 }),
  },
  inviteOrganizationUser: {
    make: async () => (await team()).inviteOrganizationUser(ORGANIZATION, { email: 'neu@lance.example' }),
    as: 'admin',
  },
  removeOrganizationUser: {
    make: async () => (await team()).removeOrganizationUser(ORGANIZATION, COLLEAGUE),
    as: 'admin',
  },
  updateOrganizationUserQuota: {
    make: async () => (await team()).updateOrganizationUserQuota(ORGANIZATION, COLLEAGUE, 70),
    as: 'admin',
  },
  transferSuperAdmin: {
    make: async () => (await team()).transferSuperAdmin(ORGANIZATION, COLLEAGUE),
    as: 'admin',
  },
};
