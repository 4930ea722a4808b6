import type { OutreachPoolMember } from '../../model/member';
import type { OutreachPlanCard } from '../../model/plan';
import { awaitingApprovalSteps } from '../../approval/plan-steps';
import { resolveStrategySections } from './strategy';

/** Label and dot colour of each pool status. */
const STATUSES = new Map([
  ['pending_outreach', { label: '待规划', color: 'var(--c-brand-1)' }],
  ['pending_approval', { label: '待审批', color: 'var(--c-yellow)' }],
  ['in_progress', { label: '已审批', color: 'var(--c-basic-blue)' }],
  ['completed', { label: '已完成', color: 'var(--c-text-2)' }],
  ['cancelled', { label: '已取消', color: 'var(--c-text-2)' }],
  ['paused', { label: '暂停', color: 'var(--c-text-2)' }],
  ['awaiting_human', { label: '人工接管', color: 'var(--c-yellow)' }],
  ['connected', { label: '已建联', color: 'var(--c-basic-blue)' }],
  ['exited', { label: '已出触达池', color: 'var(--c-text-3)' }],
]);
type Status = string | null | undefined;
const resolvePoolStatusLabel = (status: Status): string => STATUSES.get(status ?? '')?.label ?? '待规划';
export const resolvePoolStatusColor = (status: Status): string =>
  STATUSES.get(status ?? '')?.color ?? 'var(--c-text-2)';

const matches = (text: string | null | undefined, word: string) => text?.trim().toLowerCase() === word;
/** Whether the assistant has made proposals that await the user's decision. */
const hasProposal = ({ reviews }: OutreachPoolMember): boolean => Boolean(reviews?.length);

export const isPlanApprovalCardPaused = (plan: OutreachPlanCard | null | undefined): boolean =>
  matches(plan?.mission_status, 'paused') || matches(plan?.card_status, 'paused');
/** Whether the company waits or is being processed in a running batch. */
export const isPoolBatchActiveStatus = (status: Status): boolean =>
  matches(status, 'queued') || matches(status, 'running');
/** Whether a later part of the running batch will send the company: it can no longer be deselected. */
export const isPoolBatchWaitingStatus = (status: Status): boolean => matches(status, 'waiting');

export const hasAwaitingApprovalStep = ({ plan }: OutreachPoolMember): boolean =>
  awaitingApprovalSteps(plan).length > 0;
/** The status according to the service, whose `has_pending_review` covers proposals and steps that await approval. */
const reportedStatus = ({ has_pending_review, pool_status }: OutreachPoolMember): string =>
  has_pending_review ? 'pending_approval' : (pool_status?.trim() ?? '');

/** "progress" shows running, paused or completed outreach, "pending" only the company. */
export type PoolCardKind = 'review' | 'approval' | 'progress' | 'pending';
/** Proposals take precedence, then steps awaiting approval, then running plans. */
export function resolveMemberCardRenderKind(member: OutreachPoolMember): PoolCardKind {
  if (hasProposal(member)) return 'review';
  // Steps can await approval in any status, for example while the company is paused.
  const status = hasAwaitingApprovalStep(member) ? 'pending_approval' : reportedStatus(member);
  if (status === 'pending_approval' && member.plan) return 'approval';
  // Even without a plan, this card has the button to pause or resume.
  if (status === 'in_progress' || status === 'paused') return 'progress';
  return status === 'completed' && member.plan ? 'progress' : 'pending';
}

/** Whether the assistant is still writing the company's plan, or a batch is processing the company. */
export function isPoolCardAdjusting(member: OutreachPoolMember, isInBatch = false): boolean {
  if (isInBatch) return true;
  if (hasProposal(member) || !member.plan) return false;
  // The assistant writes its notes at the end of planning.
  const isPlanned = resolveStrategySections(member.plan).length > 0;
  return !isPlanned && ['pending_approval', 'in_progress', 'paused'].includes(reportedStatus(member));
}
/** The label of `pool_status`, even while something awaits approval: the card's content shows that. */
export const resolvePoolCardStatusLabel = (member: OutreachPoolMember): string =>
  isPoolCardAdjusting(member) ? '规划中' : resolvePoolStatusLabel(member.pool_status);

/** Whether the card cannot be opened yet. */
export function isPoolCardDetailDisabled(member: OutreachPoolMember, isInBatch = false): boolean {
  if (isPoolCardAdjusting(member, isInBatch)) return true;
  return !hasProposal(member) && ['', 'pending_outreach'].includes(reportedStatus(member));
}

/** A company can be selected as soon as its card can be opened. */
export const isPoolCardSelectionDisabled = isPoolCardDetailDisabled;

/** The company's name as shown on cards and tabs. */
export const poolCompanyName = ({
  display_name,
  plan,
  domain,
  company_basic_id,
}: OutreachPoolMember): string =>
  display_name?.trim() || plan?.company_name?.trim() || domain || `潜客 #${company_basic_id}`;
