import type { World } from '../../core';
import type { PoolMember, StoredStep } from '../records';
import { poolOf } from './members';
import { reviewsOf } from './reviews';

export const isAwaiting = ({ status }: StoredStep): boolean => status === 'AWAITING_APPROVAL';
export const isOpen = (step: StoredStep): boolean => isAwaiting(step) || step.status === 'PENDING';

/** A member's status. Anything that awaits the user comes first, unless the outreach is paused. */
export function memberStatusOf(world: World, member: PoolMember): string {
  const { left, paused_at, plan } = member;
  if (left) return left.as;
  if (paused_at) return 'paused';
  if (reviewsOf(world, member).length || plan?.steps.some(isAwaiting)) return 'pending_approval';
  // The steps of a new plan follow a few seconds after it.
  if (!plan?.steps.length) return 'pending_outreach';
  return plan.steps.some(isOpen) ? 'in_progress' : 'completed';
}

/** Number of companies in an assistant's pool that await the user. */
export const countAwaiting = (world: World, agent_id: number): number =>
  poolOf(world, agent_id).filter((member) => memberStatusOf(world, member) === 'pending_approval').length;
