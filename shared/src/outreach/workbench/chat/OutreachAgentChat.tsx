import { PendingPart } from '@/agents/pending/PendingPart';
import type { OutreachAgentChatProps } from './props';

export const OutreachAgentChat = (_: OutreachAgentChatProps) => <PendingPart title="助手对话" />;
