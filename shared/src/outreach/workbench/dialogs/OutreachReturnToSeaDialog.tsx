import { PendingPart } from '@/agents/pending/PendingPart';
import type { OutreachReturnToSeaDialogProps } from './props';

export const OutreachReturnToSeaDialog = (_: OutreachReturnToSeaDialogProps) => (
  <PendingPart title="退回公海" />
);
