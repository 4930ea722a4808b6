/*
 * Shows a pending part titled 积分提示, whatever props it is given.
 */
import { PendingPart } from '@/agents/pending/PendingPart';
import type { OutreachPointsHoldBannerProps } from './props';

export const OutreachPointsHoldBanner = (_: OutreachPointsHoldBannerProps) => (
  <PendingPart title="积分提示" />
);
