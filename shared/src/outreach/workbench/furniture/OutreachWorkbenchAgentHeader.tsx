import { PendingPart } from '@/agents/pending/PendingPart';
import type { OutreachWorkbenchAgentHeaderProps } from './props';

export const OutreachWorkbenchAgentHeader = (_: OutreachWorkbenchAgentHeaderProps) => (
  <PendingPart title="助手标题" />
);
