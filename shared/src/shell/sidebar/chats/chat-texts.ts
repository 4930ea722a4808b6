import type { ChatConversation } from '@/navigation/types';

const ABOUT = '关于 ';

/** The letter in a chat's avatar. Many names begin with "关于 …"; they use the first letter after it. */
export function chatInitial(name: string | null | undefined): string {
  const letters = Array.from(name ?? '');
  return (letters[name?.startsWith(ABOUT) ? ABOUT.length : 0] ?? '').toUpperCase();
}

export const chatTitle = ({ name, agent_name, inquirer_name }: ChatConversation): string =>
  name || agent_name || inquirer_name || '新对话';

/** Chats of outreach assistants are not listed. */
export const getAgentTypeLabel = (type: string | null | undefined): string =>
  type === 'acquisition' ? '获客' : '智能体';

export const companyCountText = (count: number): string => (count < 99 ? String(count) : '99+');
