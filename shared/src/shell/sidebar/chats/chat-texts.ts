import type { ChatConversation } from '@/navigation/types';

const ABOUT = '关于 ';

/** The letter in a chat's avatar. Many names begin with "关于 …"; they use the first letter after it. */
export function chatInitial(name: string | null | undefined): string {
  const letters = Array.from(name ?? '');
  return (letters[name?.startsWith(ABOUT) ? ABOUT.length : 0] ?? '').toUpperCase();
}

export const chatTitle = ({ name, agent_name, inquirer_name }: ChatConversation): string =>
  name || agent_name || inquirer_name || '新对话';

const AGENT_TYPES: Readonly<Record<string, string>> = {
  acquisition: '获客',
  prospecting: '获客',
  linkedin_outreach: '触达',
  email_outreach: '邮件',
  background_check: '背调',
};
export const getAgentTypeLabel = (type: string | null | undefined): string =>
  AGENT_TYPES[type ?? ''] ?? '智能体';

export const companyCountText = (count: number): string => (count < 99 ? String(count) : '99+');
