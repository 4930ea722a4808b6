import { PendingPart } from '@/agents/pending/PendingPart';
import type { OutreachTakeoverDialogProps } from './props';

export const OutreachTakeoverDialog = (_: OutreachTakeoverDialogProps) => <PendingPart title="人工接管" />;
