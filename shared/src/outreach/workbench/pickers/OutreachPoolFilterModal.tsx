import { PendingPart } from '@/agents/pending/PendingPart';
import type { OutreachPoolFilterModalProps } from './props';

export const OutreachPoolFilterModal = (_: OutreachPoolFilterModalProps) => <PendingPart title="筛选" />;
