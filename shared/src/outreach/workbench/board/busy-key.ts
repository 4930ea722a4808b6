import type { OutreachPlanCard } from '../../model/plan';

/** The board does one thing at a time and names it by such a key; the button that started it shows that it works. */
const ofCard =
  (deed: string) =>
  ({ mission_id }: OutreachPlanCard): string =>
    `card:${mission_id}:${deed}`;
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
  member: (agentId: number, companyId: number, deed: 'pause' | 'resume' | 'takeover' | 'return'): string =>
    `pool:${agentId}:${companyId}:${deed}`,
  batch: (actions: readonly string[]): string => `batch:${actions.join('+')}`,
};
