import { poolCompanyName } from '../model/pool-status';
import type { OutreachAssistant } from '../../model/assistant';
import type { OutreachPoolMember } from '../../model/member';
import type { SideTab } from './side-tab';

export type ProspectTabOptions = Pick<SideTab & { kind: 'prospect' }, 'tab' | 'preset'>;

/** Shows a company's details. */
export const prospectTab = (
  member: OutreachPoolMember,
  agentId: number | null,
  options: ProspectTabOptions = {},
): SideTab => ({
  key: `outreach-detail-${agentId ?? 0}-${member.company_basic_id}`,
  label: poolCompanyName(member),
  kind: 'prospect',
  agentId: agentId ?? 0,
  member,
  ...options,
});

/** Shows the chat with an assistant. */
export const chatTab = (agent: OutreachAssistant | undefined, mode: 'assistant' | 'acquire'): SideTab => {
  const agentId = agent?.id ?? 0;
  const name = agent ? agent.name.trim() || `助手 #${agentId}` : '触达小助手';
  return { key: `outreach-assistant-${agentId}`, label: name, kind: 'chat', agentId, mode };
};
