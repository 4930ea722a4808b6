import { PendingPart } from '@/agents/pending/PendingPart';
import type { OutreachSendStepNowConfirmModalProps } from './props';

export const OutreachSendStepNowConfirmModal = (_: OutreachSendStepNowConfirmModalProps) => (
  <PendingPart title="发送确认" />
);
