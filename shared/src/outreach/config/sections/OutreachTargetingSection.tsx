import { PendingPart } from '@/agents/pending/PendingPart';
import type { OutreachTargetingSectionProps } from './props';

export const OutreachTargetingSection = (_: OutreachTargetingSectionProps) => (
  <PendingPart title="触达对象" />
);
