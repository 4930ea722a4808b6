/*
 * Shows a pending part titled 空触达池, whatever props it is given.
 */
import { PendingPart } from '@/agents/pending/PendingPart';
import type { OutreachWorkbenchEmptyPoolCardProps } from './props';

export const OutreachWorkbenchEmptyPoolCard = (_: OutreachWorkbenchEmptyPoolCardProps) => (
  <PendingPart title="空触达池" />
);
