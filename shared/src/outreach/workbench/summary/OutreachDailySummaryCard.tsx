import { PendingPart } from '@/agents/pending/PendingPart';
import type { OutreachDailySummaryCardProps } from './props';

export const OutreachDailySummaryCard = (_: OutreachDailySummaryCardProps) => (
  <PendingPart title="每日小结" />
);
