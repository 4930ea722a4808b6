import { PendingPart } from '@/agents/pending/PendingPart';
import type { OutreachContentTemplateSectionProps } from './props';

export const OutreachContentTemplateSection = (_: OutreachContentTemplateSectionProps) => (
  <PendingPart title="内容模板" />
);
