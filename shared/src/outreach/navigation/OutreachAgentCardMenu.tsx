import { PendingPart } from '@/agents/pending/PendingPart';
import type { OutreachAgentCardMenuProps } from './props';

export const OutreachAgentCardMenu = (_: OutreachAgentCardMenuProps) => <PendingPart title="菜单" />;
