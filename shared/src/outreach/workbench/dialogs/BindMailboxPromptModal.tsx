import { PendingPart } from '@/agents/pending/PendingPart';
import type { BindMailboxPromptModalProps } from './props';

export const BindMailboxPromptModal = (_: BindMailboxPromptModalProps) => <PendingPart title="邮箱提示" />;
