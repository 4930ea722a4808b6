import { PendingPart } from '@/agents/pending/PendingPart';
import type { OutreachApproveAllConfirmModalProps } from './props';

export const OutreachApproveAllConfirmModal = (_: OutreachApproveAllConfirmModalProps) => (
  <PendingPart title="批准确认" />
);
