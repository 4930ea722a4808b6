import { PendingPart } from '@/agents/pending/PendingPart';
import type { OutreachSendCardNowConfirmModalProps } from './props';

export const OutreachSendCardNowConfirmModal = (_: OutreachSendCardNowConfirmModalProps) => (
  <PendingPart title="发送确认" />
);
