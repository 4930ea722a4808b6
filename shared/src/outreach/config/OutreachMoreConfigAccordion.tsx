import { PendingPart } from '@/agents/pending/PendingPart';
import type { OutreachMoreConfigAccordionProps } from './props';

export const OutreachMoreConfigAccordion = (_: OutreachMoreConfigAccordionProps) => (
  <PendingPart title="更多配置" />
);
