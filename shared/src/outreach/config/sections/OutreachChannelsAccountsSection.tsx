import { PendingPart } from '@/agents/pending/PendingPart';
import type { OutreachChannelsAccountsSectionProps } from './props';

export const OutreachChannelsAccountsSection = (_: OutreachChannelsAccountsSectionProps) => (
  <PendingPart title="渠道与账号" />
);
