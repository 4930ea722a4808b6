import { PendingPart } from '@/agents/pending/PendingPart';
import type { OutreachPoolAddProspectsModalProps } from './props';

export const OutreachPoolAddProspectsModal = (_: OutreachPoolAddProspectsModalProps) => (
  <PendingPart title="手动补池" />
);
