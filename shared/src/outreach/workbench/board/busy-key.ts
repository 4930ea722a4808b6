import type { OutreachPlanCard } from '../../model/plan';

/** The board runs one action at a time, identified by such a key. The button that started it shows the progress. */
const cardKey = ({ mission_id }: OutreachPlanCard, action: string): string => `card:${mission_id}:${action}`;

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
};
