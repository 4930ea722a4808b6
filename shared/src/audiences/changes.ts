import { patchAgentSchedule, updateAgent } from '@/agents/calls/agents';
import type { AgentPromptSlots } from '@/agents/model/record';
import { showGlobalErrorNotice, showGlobalToast } from '@/design/theme';

/**
 * What the hub and the workspace change of an audience. Each tells a refusal itself and gives whether it was stored; reading
 * anew is the screen's.
 */

/** Whether key contacts are looked up in a run. */
export type ContactsChoice = 'hunter' | 'self';

export async function saveConditions(id: number, prompt_slots: AgentPromptSlots): Promise<boolean> {
  const answer = await updateAgent<AgentPromptSlots>(id, { prompt_slots });
  if (answer.error === undefined) return true;
  showGlobalErrorNotice(answer, { fallback: '保存客群配置失败' });
  return false;
}

/** Says nothing: the run itself is told the choice too. */
export async function keepContactsChoice(id: number, choice: ContactsChoice): Promise<boolean> {
  const prompt_slots = { contact_policy: { enabled: choice === 'hunter' } };
  return (await updateAgent<AgentPromptSlots>(id, { prompt_slots })).error === undefined;
}

export async function switchAutoRunOff(id: number): Promise<boolean> {
  const answer = await patchAgentSchedule(id, { enabled: false });
  if (answer.error === undefined) showGlobalToast('已关闭自动找客', 'success');
  else showGlobalErrorNotice(answer, { fallback: '关闭自动找客失败' });
  return answer.error === undefined;
}

/** For `onSaved` of the dialog of automatic runs. */
export const tellAutoRunSaved = (isOn: boolean): void =>
  showGlobalToast(isOn ? '自动找客已开启' : '自动找客设置已保存', 'success');
