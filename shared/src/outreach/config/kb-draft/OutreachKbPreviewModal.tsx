import { PendingPart } from '@/agents/pending/PendingPart';
import type { OutreachKbPreviewModalProps } from './props';

export const OutreachKbPreviewModal = (_: OutreachKbPreviewModalProps) => <PendingPart title="配置对比" />;
