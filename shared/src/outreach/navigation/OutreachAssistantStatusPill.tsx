import { PendingPart } from '@/agents/pending/PendingPart';
import type { OutreachAssistantStatusPillProps } from './props';

export const OutreachAssistantStatusPill = (_: OutreachAssistantStatusPillProps) => (
  <PendingPart title="状态" />
);
