import { PendingPart } from '@/agents/pending/PendingPart';
import type { OutreachWorkbenchStatusEmptyProps } from './props';

export const OutreachWorkbenchStatusEmpty = (_: OutreachWorkbenchStatusEmptyProps) => (
  <PendingPart title="空状态" />
);
