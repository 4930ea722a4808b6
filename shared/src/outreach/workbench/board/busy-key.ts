import type { OutreachPlanCard } from '../../model/plan';

/** The board runs one action at a time, identified by such a key. The button that started it shows the progress. */
const ofCard =
  (action: string) =>
  ({ mission_id }: OutreachPlanCard): string =>
    `card:${mission_id}:${action}`;
const ofStep =
  (before: string, after = '') =>
  (plan: OutreachPlanCard, stepKey: string): string =>
    ofCard(`${before}:${stepKey}${after}`)(plan);

export const busyKey = {
  approveCard: ofCard('approve'),
  sendCard: ofCard('send-now-all'),
  resumeCard: ofCard('resume'),
  approveStep: ofStep('step', ':approve'),
  cancelStep: ofStep('step', ':cancel'),
  sendStep: ofStep('send-now'),
  member: (agentId: number, companyId: number, action: 'pause' | 'resume' | 'takeover' | 'return'): string =>
    `pool:${agentId}:${companyId}:${action}`,
  batch: (actions: readonly string[]): string => `batch:${actions.join('+')}`,
};
