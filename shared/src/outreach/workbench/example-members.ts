import type { OutreachPoolMember } from '../model/member';
import type { OutreachPlanCard, OutreachPlanStep } from '../model/plan';
import type { OutreachAgentReview } from '../model/review';

const HOUR = 3_600_000;
const DAY = 24 * HOUR;
const NOW = Date.now();
const at = (msFromNow: number) => new Date(NOW + msFromNow).toISOString();

const MAIL =
  '<p>Dear Anna,</p><p>Thank you for your interest in our LED panels. We can send samples within <b>7 days</b>, CE and RoHS included.</p><p>Would Thursday suit you for a short call?</p><p>Best regards,<br>Lin</p>';

export function exampleStep(step_key: string, fields: Partial<OutreachPlanStep> = {}): OutreachPlanStep {
  return {
    step_key,
    action: 'email.send_mail',
    status: 'AWAITING_APPROVAL',
    scheduled_at: at(DAY),
    contact_id: 'anna',
    contact_name: 'Anna Weber',
    contact_title: '采购经理',
    contact_email: 'anna.weber@nordwind-leuchten.example',
    subject: 'LED panels for your spring range',
    full_text: MAIL,
    rationale: '对方近期上新灯具品类，先以样品切入。',
    ...fields,
  };
}
let lastId = 500;
export function examplePlan(
  steps: OutreachPlanStep[],
  fields: Partial<OutreachPlanCard> = {},
): OutreachPlanCard {
  lastId += 1;
  return {
    mission_id: lastId,
    workflow_id: `mission-${lastId}`,
    agent_id: 21,
    company_basic_id: lastId,
    kind: 'step',
    steps: steps.filter(({ status }) => status === 'AWAITING_APPROVAL'),
    all_steps: steps,
    timezone: 'Asia/Shanghai',
    mission_status: 'RUNNING',
    card_status: 'active',
    daily_digest: {
      昨日: '首封开发信已送达，Anna 打开过两次。',
      今日: '跟进样品意向，附上 CE 证书。',
      策略: '先发首封，三天后补充案例，再约电话。',
    },
    created_at: at(-3 * DAY),
    updated_at: at(-2 * HOUR),
    ...fields,
  };
}
export function exampleMember(
  display_name: string,
  pool_status: string,
  { plan, ...fields }: Partial<OutreachPoolMember> = {},
): OutreachPoolMember {
  lastId += 1;
  const company_basic_id = plan?.company_basic_id ?? lastId;
  const has_pending_review = pool_status === 'pending_approval';
  return {
    agent_id: 21,
    company_basic_id,
    display_name,
    pool_status,
    has_pending_review,
    in_pool: true,
    reviews: [],
    plan,
    enrolled_at: at(-4 * DAY),
    ...fields,
  };
}
let lastReviewId = 900;
export function exampleReview(kind: string, payload: OutreachAgentReview['payload']): OutreachAgentReview {
  lastReviewId += 1;
  return { id: lastReviewId, kind, title: '', created_at: at(-3 * HOUR), payload: payload ?? {} };
}

const LINKEDIN = { contact_email: null, subject: null } as const;
const sentMail = (email_status: string, fields: Partial<OutreachPlanStep> = {}) => ({
  status: 'COMPLETED',
  email_status,
  executed_at: at(-5 * HOUR),
  email_record_id: 77,
  ...fields,
});
/** Steps in every status, and mails with different results. */
const EVERY_STEP: OutreachPlanStep[] = [
  exampleStep('opened', sentMail('opened', { open_count: 3 })),
  exampleStep('replied', sentMail('replied', { reply_unread: true })),
  exampleStep('bounced', sentMail('bounced')),
  exampleStep('failed', { status: 'FAILED', scheduled_at: at(-2 * HOUR), email_record_id: 78 }),
  exampleStep('running', {
    status: 'RUNNING',
    action: 'linkedin.view_profile',
    ...LINKEDIN,
    full_text: null,
  }),
  exampleStep('skipped', { status: 'SKIPPED', action: 'linkedin.like_post', ...LINKEDIN, full_text: null }),
  exampleStep('cancelled', { status: 'CANCELLED' }),
  exampleStep('queued', { status: 'PENDING', send_immediately: true, last_sent_at: at(-20 * 60_000) }),
  exampleStep('pending', { status: 'PENDING', scheduled_at: at(2 * DAY), last_sent_at: at(-3 * DAY) }),
  exampleStep('note', {
    status: 'PENDING',
    action: 'linkedin.send_invite_with_note',
    ...LINKEDIN,
    full_text: 'Hello Anna, we met at Light + Building.',
    rationale: null,
    scheduled_at: at(4 * DAY),
  }),
];

const AWAITING = [
  exampleStep('first', { last_sent_at: null }),
  exampleStep('late', {
    scheduled_at: at(-2 * HOUR),
    contact_id: 'jonas',
    contact_name: 'Jonas Brandt',
    contact_title: null,
    contact_email: 'jonas@nordwind-leuchten.example',
    rationale: null,
    last_sent_at: at(-3 * HOUR),
  }),
  exampleStep('approved', { status: 'PENDING', contact_id: 'mia', contact_name: 'Mia Koch' }),
  exampleStep('later', { status: 'PENDING', scheduled_at: at(9 * DAY) }),
];
const LONG =
  'Internationale Handelsgesellschaft für Leuchten, Lampen und Elektroinstallationsmaterial mbH & Co. KG';

/** One company per card type and status, for the gallery and tests. */
export const EXAMPLE_MEMBERS = {
  proposed: exampleMember('Aurora Lighting Ltd', 'pending_approval', {
    company_basic_id: 301,
    reviews: [
      exampleReview('outreach_pool_fill', {
        companies: [
          {
            company_basic_id: 301,
            reason: '主营室内照明批发，近一年三次进口同类产品。',
            score: 0.876,
            plan: examplePlan([]),
          },
        ],
      }),
    ],
  }),
  blocked: exampleMember('Lumen Trade Oy', 'pending_approval', {
    company_basic_id: 302,
    reviews: [
      exampleReview('outreach_pool_fill', {
        companies: [{ company_basic_id: 302, reason: '与画像相符。', enroll_error: '触达池名额已满' }],
      }),
    ],
  }),
  answered: exampleMember('Casa Brillante S.L.', 'pending_approval', {
    plan: examplePlan([exampleStep('sent', sentMail('replied'))]),
    reviews: [
      exampleReview('outreach_complete', {
        summary: '客户索要报价单。',
        suggestion: '建议由你确认价格与交期。',
        message_excerpt: 'Could you send us a quotation for 500 pieces, delivered to Valencia?',
      }),
    ],
  }),
  silent: exampleMember('Oriel Trading FZE', 'pending_approval', {
    plan: examplePlan([exampleStep('sent', sentMail('delivered'))]),
    reviews: [
      exampleReview('outreach_reject', {
        summary: '五封邮件均无回复。',
        suggestion: '退回公海，三个月后再联系。',
      }),
    ],
  }),
  unplanned: exampleMember('Baltic Home OÜ', 'pending_approval', {
    reviews: [exampleReview('outreach_reject', { plan_failure: true })],
  }),
  approval: exampleMember('Nordwind Leuchten GmbH', 'pending_approval', { plan: examplePlan(AWAITING) }),
  wholePlan: exampleMember('Helios Retail SAS', 'pending_approval', {
    plan: examplePlan([exampleStep('one'), exampleStep('two', { scheduled_at: at(4 * DAY) })], {
      kind: 'plan',
    }),
  }),
  end: exampleMember('Vega Import Kft', 'pending_approval', {
    plan: examplePlan([exampleStep('last')], { kind: 'exit' }),
  }),
  pausedApproval: exampleMember(LONG, 'paused', {
    has_pending_review: true,
    plan: examplePlan([exampleStep('one')], { mission_status: 'PAUSED', card_status: 'paused' }),
  }),
  running: exampleMember('Bright & Co. Inc.', 'in_progress', {
    plan: examplePlan(EVERY_STEP, { timezone: 'America/New_York' }),
  }),
  paused: exampleMember('Sol y Luz S.A.', 'paused', {
    plan: examplePlan(EVERY_STEP.slice(-3), { mission_status: 'PAUSED', card_status: 'paused' }),
  }),
  completed: exampleMember('Lampenwelt Nord', 'completed', { plan: examplePlan(EVERY_STEP.slice(0, 2)) }),
  adjusting: exampleMember('Tallinn Valgus AS', 'in_progress', {
    plan: examplePlan([], { daily_digest: {} }),
  }),
  joined: exampleMember('Kyoto Akari K.K.', 'pending_outreach'),
} satisfies Record<string, OutreachPoolMember>;
