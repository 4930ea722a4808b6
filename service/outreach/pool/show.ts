import type { World } from '../../core/world';
import type { PoolMember, StoredStep } from '../records';
import { timezoneOf } from '../work-hours';
import { agentOfMember, companyOfMember, poolOf } from './members';

export const isAwaiting = ({ status }: StoredStep): boolean => status === 'AWAITING_APPROVAL';
const isOpen = (step: StoredStep) => isAwaiting(step) || step.status === 'PENDING';

export function statusOf({ left, paused_at, plan }: PoolMember): string {
  if (left) return left.as;
  if (paused_at) return 'paused';
  if (!plan) return 'pending_outreach';
  if (plan.steps.some(isAwaiting)) return 'pending_approval';
  return !plan.steps.length || plan.steps.some(isOpen) ? 'in_progress' : 'completed';
}

const showStep = ({ is_approved: _approved, send_now_since, id: _id, ...step }: StoredStep) => ({
  ...step,
  action: 'email.send_mail',
  send_immediately: send_now_since !== null,
  preview_text: null,
});

export function showPlan(world: World, member: PoolMember) {
  const agent = agentOfMember(world, member);
  if (!member.plan || !agent) return null;
  const { steps, ...plan } = member.plan;
  const all_steps = steps.map(showStep);
  return {
    ...plan,
    mission_id: member.id,
    workflow_id: `mission-${member.id}`,
    agent_id: member.agent_id,
    company_basic_id: member.company_basic_id,
    company_name: companyOfMember(world, member)?.display_name ?? '',
    steps: all_steps.filter(({ status }) => status === 'AWAITING_APPROVAL'),
    all_steps,
    timezone: timezoneOf(agent),
    mission_status: member.left ? 'ENDED' : member.paused_at ? 'PAUSED' : 'RUNNING',
    card_status: member.paused_at ? 'paused' : 'active',
  };
}

/** A member as lists tell it. */
export function showMember(world: World, member: PoolMember) {
  const company = companyOfMember(world, member);
  const pool_status = statusOf(member);
  return {
    agent_id: member.agent_id,
    company_basic_id: member.company_basic_id,
    display_name: company?.display_name ?? '',
    domain: company?.domain ?? null,
    website_url: company?.website_url ?? null,
    country_code: company?.country_code ?? null,
    industry: company?.industry ?? null,
    key_contact: company?.key_contact ?? [],
    email_addresses: company?.email_addresses ?? [],
    in_pool: !member.left,
    pool_status,
    has_pending_review: pool_status === 'pending_approval',
    pending_review_count: 0,
    reviews: [],
    plan: showPlan(world, member),
    enrolled_at: member.enrolled_at,
  };
}

/** Whether anything of an assistant waits for the user. */
export const hasPendingApproval = (world: World, agent_id: number): boolean =>
  poolOf(world, agent_id).some((member) => statusOf(member) === 'pending_approval');
