import { PendingPart } from '@/agents/pending/PendingPart';
import type { OutreachQuickStartFlowProps } from './props';

export const OutreachQuickStartFlow = (_: OutreachQuickStartFlowProps) => <PendingPart title="一键开始" />;
