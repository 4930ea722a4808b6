import type { StoreApi } from 'zustand';
import { patchAgentSchedule, updateAgent } from '@/agents/calls/agents';
import type { ContactsChoice } from '@/agents/model/contact-policy';
import type { AcquisitionAgent, AgentPromptSlots } from '@/agents/model/record';
import type { AgentSchedule } from '@/agents/model/schedule';
import type { AgentState } from '@/agents/store';
import { showGlobalErrorNotice, showGlobalToast } from '@/design/theme';

/** Changes to an audience from the hub and the workspace. They update the loaded list; reloading it is up to the screen. */

type AgentStore = Pick<StoreApi<AgentState>, 'setState'>;
const updateInList = ({ setState }: AgentStore, id: number, fields: Partial<AcquisitionAgent>) =>
  setState(({ agents }) => ({
    agents: agents.map((agent) => (agent.id === id ? { ...agent, ...fields } : agent)),
  }));

async function saveSlots(store: AgentStore, id: number, prompt_slots: AgentPromptSlots) {
  const response = await updateAgent<AgentPromptSlots>(id, { prompt_slots });
  if (response.error === undefined && response.data.prompt_slots)
    updateInList(store, id, { prompt_slots: response.data.prompt_slots });
  return response;
}

export async function saveConditions(
  store: AgentStore,
  id: number,
  slots: AgentPromptSlots,
): Promise<boolean> {
  const response = await saveSlots(store, id, slots);
  if (response.error === undefined) return true;
  showGlobalErrorNotice(response, { fallback: '保存客群配置失败' });
  return false;
}

/** Shows no error, since the choice is also sent with the run. */
export async function saveContactsChoice(
  store: AgentStore,
  id: number,
  choice: ContactsChoice,
): Promise<boolean> {
  const response = await saveSlots(store, id, { contact_policy: { enabled: choice === 'hunter' } });
  return response.error === undefined;
}

export const markRunStarted = (
  store: AgentStore,
  { id, audience_card }: AcquisitionAgent,
  leadCount: number,
): void =>
  updateInList(store, id, {
    audience_card: {
      ...audience_card,
      is_running: true,
      running_found_count: 0,
      running_target_count: leadCount,
    },
  });

export async function disableAutoRun(store: AgentStore, id: number): Promise<boolean> {
  const response = await patchAgentSchedule(id, { enabled: false });
  if (response.error !== undefined) {
    showGlobalErrorNotice(response, { fallback: '关闭自动找客失败' });
    return false;
  }
  updateInList(store, id, { schedule_enabled: false });
  showGlobalToast('已关闭自动找客', 'success');
  return true;
}

export const showSchedule = (
  store: AgentStore,
  id: number,
  { enabled, schedule_cron }: AgentSchedule,
): void => updateInList(store, id, { schedule_enabled: enabled, schedule_cron });
