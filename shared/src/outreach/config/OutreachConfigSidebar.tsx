import { PendingPart } from '@/agents/pending/PendingPart';
import type { OutreachConfigSidebarProps } from './props';

export const OutreachConfigSidebar = (_: OutreachConfigSidebarProps) => <PendingPart title="任务配置" />;
