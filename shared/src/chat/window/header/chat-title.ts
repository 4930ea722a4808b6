import type { ChatConversation } from '@/navigation/types';

/** The name over a chat: an agent's chat carries the agent's name. */
export function chatTitle(chat: ChatConversation | null, isAgentChat: boolean): string {
  return (isAgentChat && chat?.agent_name) || chat?.name || chat?.inquirer_name || '新对话';
}
