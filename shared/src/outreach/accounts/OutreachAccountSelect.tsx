import { PendingPart } from '@/agents/pending/PendingPart';
import type { OutreachAccountSelectProps } from './props';

export const OutreachAccountSelect = (_: OutreachAccountSelectProps) => <PendingPart title="发信账号" />;
