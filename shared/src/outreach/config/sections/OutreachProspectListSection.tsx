import { PendingPart } from '@/agents/pending/PendingPart';
import type { OutreachProspectListSectionProps } from './props';

export const OutreachProspectListSection = (_: OutreachProspectListSectionProps) => (
  <PendingPart title="潜客来源" />
);
