import { PendingPart } from '@/agents/pending/PendingPart';
import type { OutreachAgentStatusControlProps } from './props';

export const OutreachAgentStatusControl = (_: OutreachAgentStatusControlProps) => (
  <PendingPart title="工作开关" />
);
