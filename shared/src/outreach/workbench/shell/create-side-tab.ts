import { poolCompanyName } from '../model/pool-status';
import type { OutreachAssistant } from '../../model/assistant';
import type { OutreachPoolMember } from '../../model/member';
import type { SideTab } from './side-tab';

const DETAIL_KEY_PREFIX = 'outreach-detail-';

export type ProspectTabOptions = Pick<SideTab & { kind: 'prospect' }, 'tab' | 'preset'>;
export const prospectTab = (
  member: OutreachPoolMember,
  agentId: number | null,
  options: ProspectTabOptions = {},
): SideTab => ({
  key: `${DETAIL_KEY_PREFIX}${agentId ?? 0}-${member.company_basic_id}`,
  label: poolCompanyName(member),
  kind: 'prospect',
  agentId: agentId ?? 0,
  member,
  ...options,
});
export const chatTab = (agent: OutreachAssistant | undefined, mode: 'assistant' | 'acquire'): SideTab => {
  const agentId = agent?.id ?? 0;
  const name = agent ? agent.name.trim() || `助手 #${agentId}` : '触达小助手';
  return { key: `outreach-assistant-${agentId}`, label: name, kind: 'chat', agentId, mode };
};
/** The company whose details are open in the given tab. */
export const companyIdOfTab = (key: string | null): number | null =>
  key?.startsWith(DETAIL_KEY_PREFIX) ? Number(key.slice(key.lastIndexOf('-') + 1)) || null : null;
