import { PendingPart } from '@/agents/pending/PendingPart';
import type { OutreachBatchSendNowConfirmModalProps } from './props';

export const OutreachBatchSendNowConfirmModal = (_: OutreachBatchSendNowConfirmModalProps) => (
  <PendingPart title="批量发送确认" />
);
