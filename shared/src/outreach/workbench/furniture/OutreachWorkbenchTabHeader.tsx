/*
 * Shows a pending part titled 工作台标签, whatever props it is given.
 */
import { PendingPart } from '@/agents/pending/PendingPart';
import type { OutreachWorkbenchTabHeaderProps } from './props';

export const OutreachWorkbenchTabHeader = (_: OutreachWorkbenchTabHeaderProps) => (
  <PendingPart title="工作台标签" />
);
