import { PendingPart } from '@/agents/pending/PendingPart';
import type { OutreachExecutionSectionProps } from './props';

export const OutreachExecutionSection = (_: OutreachExecutionSectionProps) => (
  <PendingPart title="执行与通知" />
);
