import { PendingPart } from '@/agents/pending/PendingPart';
import type { OutreachProspectPreviewModalProps } from './props';

export const OutreachProspectPreviewModal = (_: OutreachProspectPreviewModalProps) => (
  <PendingPart title="潜客预览" />
);
