import type { World } from '../../core/world';
import type { PoolMember, StoredStep } from '../records';
import { poolOf } from './members';
import { reviewsOf } from './reviews';

export const isAwaiting = ({ status }: StoredStep): boolean => status === 'AWAITING_APPROVAL';
export const isOpen = (step: StoredStep): boolean => isAwaiting(step) || step.status === 'PENDING';

/** What is told of a step. A follow-up that nobody has approved is only planned: it cannot be sent at once. */
export const toldStatus = ({ status, is_approved }: StoredStep): string =>
  status === 'PENDING' && !is_approved ? 'PLANNED' : status;

/** Where a company stands. Whatever waits for the user comes first, unless its outreach rests. */
export function statusOf(world: World, member: PoolMember): string {
  const { left, paused_at, plan } = member;
  if (left) return left.as;
  if (paused_at) return 'paused';
  if (reviewsOf(world, member).length || plan?.steps.some(isAwaiting)) return 'pending_approval';
  if (!plan) return 'pending_outreach';
  return !plan.steps.length || plan.steps.some(isOpen) ? 'in_progress' : 'completed';
}

/** How many companies of an assistant wait for the user. */
export const waitingIn = (world: World, agent_id: number): number =>
  poolOf(world, agent_id).filter((member) => statusOf(world, member) === 'pending_approval').length;
