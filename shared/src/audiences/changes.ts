import type { StoreApi } from 'zustand';
import { patchAgentSchedule, updateAgent } from '@/agents/calls/agents';
import type { AcquisitionAgent, AgentPromptSlots } from '@/agents/model/record';
import type { AgentSchedule } from '@/agents/model/schedule';
import type { AgentState } from '@/agents/store';
import { showGlobalErrorNotice, showGlobalToast } from '@/design/theme';

/**
 * What the hub and the workspace change of an audience. Each tells a refusal itself and gives whether it was stored. The list
 * has it at once; reading that anew, which may fail, is the screen's.
 */

type Agents = Pick<StoreApi<AgentState>, 'setState'>;
const show = ({ setState }: Agents, id: number, part: Partial<AcquisitionAgent>) =>
  setState(({ agents }) => ({
    agents: agents.map((agent) => (agent.id === id ? { ...agent, ...part } : agent)),
  }));

/** Whether key contacts are looked up in a run. */
export type ContactsChoice = 'hunter' | 'self';

async function saveSlots(agents: Agents, id: number, prompt_slots: AgentPromptSlots) {
  const answer = await updateAgent<AgentPromptSlots>(id, { prompt_slots });
  if (answer.error === undefined && answer.data.prompt_slots)
    show(agents, id, { prompt_slots: answer.data.prompt_slots });
  return answer;
}

export async function saveConditions(agents: Agents, id: number, slots: AgentPromptSlots): Promise<boolean> {
  const answer = await saveSlots(agents, id, slots);
  if (answer.error === undefined) return true;
  showGlobalErrorNotice(answer, { fallback: '保存客群配置失败' });
  return false;
}

/** Says nothing: the run itself is told the choice too. */
export async function keepContactsChoice(
  agents: Agents,
  id: number,
  choice: ContactsChoice,
): Promise<boolean> {
  const answer = await saveSlots(agents, id, { contact_policy: { enabled: choice === 'hunter' } });
  return answer.error === undefined;
}

export const showRun = (agents: Agents, { id, audience_card }: AcquisitionAgent, leadCount: number): void =>
  show(agents, id, {
    audience_card: {
      ...audience_card,
      is_running: true,
      running_found_count: 0,
      running_target_count: leadCount,
    },
  });

export async function switchAutoRunOff(agents: Agents, id: number): Promise<boolean> {
  const answer = await patchAgentSchedule(id, { enabled: false });
  if (answer.error !== undefined) {
    showGlobalErrorNotice(answer, { fallback: '关闭自动找客失败' });
    return false;
  }
  show(agents, id, { schedule_enabled: false });
  showGlobalToast('已关闭自动找客', 'success');
  return true;
}

/** For `onSaved` of the dialog of automatic runs. */
export function tellAutoRunSaved(
  agents: Agents,
  id: number,
  { enabled, schedule_cron }: AgentSchedule,
): void {
  show(agents, id, { schedule_enabled: enabled, schedule_cron });
  showGlobalToast(enabled ? '自动找客已开启' : '自动找客设置已保存', 'success');
}
