import { PendingPart } from '@/agents/pending/PendingPart';
import type { OutreachBatchApproveConfirmModalProps } from './props';

export const OutreachBatchApproveConfirmModal = (_: OutreachBatchApproveConfirmModalProps) => (
  <PendingPart title="批量批准确认" />
);
