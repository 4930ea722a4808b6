import { PendingPart } from '@/agents/pending/PendingPart';
import type { OutreachCoreFieldsV2Props } from './props';

export const OutreachCoreFieldsV2 = (_: OutreachCoreFieldsV2Props) => <PendingPart title="基本配置" />;
