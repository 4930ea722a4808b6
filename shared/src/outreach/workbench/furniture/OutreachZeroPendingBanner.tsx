/*
 * Shows a pending part titled 今日清空, whatever props it is given.
 */
import { PendingPart } from '@/agents/pending/PendingPart';
import type { OutreachZeroPendingBannerProps } from './props';

export const OutreachZeroPendingBanner = (_: OutreachZeroPendingBannerProps) => (
  <PendingPart title="今日清空" />
);
