import { PendingPart } from '@/agents/pending/PendingPart';
import type { OutreachWorkbenchViewProps } from './props';

export const OutreachWorkbenchView = (_: OutreachWorkbenchViewProps) => <PendingPart title="触达工作台" />;
