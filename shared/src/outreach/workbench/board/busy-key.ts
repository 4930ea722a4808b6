import type { OutreachPlanCard } from '../../model/plan';

const cardKey = ({ mission_id }: OutreachPlanCard, action: string): string => `card:${mission_id}:${action}`;

/** Keys of the board's actions, of which one runs at a time. Buttons that approve, cancel or send recognize theirs. */
export const busyKeys = {
  approveCard: (plan: OutreachPlanCard) => cardKey(plan, 'approve'),
  sendCard: (plan: OutreachPlanCard) => cardKey(plan, 'send-now-all'),
  resumeCard: (plan: OutreachPlanCard) => cardKey(plan, 'resume'),
  approveStep: (plan: OutreachPlanCard, stepKey: string) => cardKey(plan, `step:${stepKey}:approve`),
  cancelStep: (plan: OutreachPlanCard, stepKey: string) => cardKey(plan, `step:${stepKey}:cancel`),
  sendStep: (plan: OutreachPlanCard, stepKey: string) => cardKey(plan, `send-now:${stepKey}`),
  member: (agentId: number, companyId: number, action: 'pause' | 'resume' | 'takeover' | 'return'): string =>
    `pool:${agentId}:${companyId}:${action}`,
  batch: (actions: readonly string[]): string => `batch:${actions.join('+')}`,
  /** No action runs, but the user has to see first what has changed. */
  hasChanged: 'has-changed',
};
