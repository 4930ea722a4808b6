import { PendingPart } from '@/agents/pending/PendingPart';
import type { OutreachTaskConfigFormProps } from './props';

export const OutreachTaskConfigForm = (_: OutreachTaskConfigFormProps) => <PendingPart title="任务配置" />;
