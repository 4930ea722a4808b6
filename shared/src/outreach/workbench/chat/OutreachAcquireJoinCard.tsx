import { PendingPart } from '@/agents/pending/PendingPart';
import type { OutreachAcquireJoinCardProps } from './props';

export const OutreachAcquireJoinCard = (_: OutreachAcquireJoinCardProps) => <PendingPart title="入池卡片" />;
