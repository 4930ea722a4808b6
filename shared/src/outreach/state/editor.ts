import type { StoreApi } from 'zustand';
import {
  createAgent,
  getAgent,
  getAgentSchedule,
  updateAgent,
  updateAgentSchedule,
} from '@/agents/calls/agents';
import { OUTREACH_AGENT } from '@/agents/model/record';
import type { AgentSchedule } from '@/agents/model/schedule';
import type { AuthContextValue } from '@/core/auth';
import type { FailedResult } from '@/core/http';
import { showGlobalErrorNotice, showGlobalToast } from '@/design/theme';
import { latestRun } from '@/platform/latest-run';
import {
  agentToOutreachForm,
  buildDefaultOutreachForm,
  buildDefaultOutreachScheduleSettings,
} from '../model/default-form';
import type { OutreachForm, OutreachPromptSlots, OutreachScheduleSettings } from '../model/form';
import type { OutreachEditor, OutreachState } from './types';

const settingsOf = (
  { notify_on_complete, notification }: AgentSchedule,
  enabled: boolean,
): OutreachScheduleSettings => ({ enabled, notify_on_complete, notification });

/** The switch is no part of a save: somebody may have paused the assistant on another device since. */
function withoutSwitch({ prompt_slots, ...form }: OutreachForm) {
  const { enabled: _switch, ...schedule } = prompt_slots.schedule;
  return { ...form, prompt_slots: { ...prompt_slots, schedule } };
}

function refuse(answer: FailedResult, fallback: string): false {
  showGlobalErrorNotice(answer, { fallback });
  return false;
}

/** The one assistant in the form: opening, changing and saving it. */
export function createEditorWork(
  store: StoreApi<OutreachState>,
  auth: StoreApi<AuthContextValue>,
  refreshAgents: () => Promise<unknown>,
) {
  const nextOpening = latestRun();
  let lastKey = 0;

  function open(editor: Pick<OutreachEditor, 'modalMode' | 'editingAgent' | 'form' | 'scheduleSettings'>) {
    const { form, scheduleSettings, editingAgent } = editor;
    lastKey += 1;
    store.setState({
      editor: {
        ...editor,
        key: lastKey,
        editingAgentId: editingAgent?.id ?? null,
        formSnapshot: form,
        settingsSnapshot: scheduleSettings,
        formSubmitAttempted: false,
      },
    });
  }
  /** Changes the opening with this key, if it is still there. */
  const change = (key: number, fields: Partial<OutreachEditor>) =>
    store.setState(({ editor }) => (editor?.key === key ? { editor: { ...editor, ...fields } } : {}));

  async function save(editor: OutreachEditor): Promise<number | null> {
    const { key, form, scheduleSettings, editingAgentId: id } = editor;
    const { notify_on_complete, notification } = scheduleSettings;
    const answer = id
      ? await updateAgent<OutreachPromptSlots>(id, withoutSwitch(form))
      : await createAgent({ agent_type: OUTREACH_AGENT, ...form });
    if (answer.error !== undefined) {
      showGlobalErrorNotice(answer, { fallback: id ? '更新失败' : '创建失败' });
      return null;
    }
    const agent = answer.data;
    const schedule = await getAgentSchedule(agent.id);
    const saved =
      schedule.error === undefined
        ? await updateAgentSchedule(agent.id, { ...schedule.data, notify_on_complete, notification })
        : schedule;
    // What was typed meanwhile stays, and stays unsaved.
    change(key, {
      editingAgent: agent,
      formSnapshot: form,
      ...(saved.error === undefined ? { settingsSnapshot: scheduleSettings } : {}),
    });
    if (saved.error !== undefined)
      showGlobalToast(`助手${id ? '配置已保存' : '已创建'}，但通知与执行策略保存失败，请重试`, 'warning');
    else showGlobalToast(id ? '已保存' : '已创建', 'success');
    await refreshAgents();
    return agent.id;
  }

  return {
    initCreateForm: () =>
      open({
        modalMode: 'create',
        editingAgent: null,
        form: buildDefaultOutreachForm(),
        scheduleSettings: buildDefaultOutreachScheduleSettings(),
      }),

    async loadAgentForEdit(id: number): Promise<boolean> {
      const isCurrent = nextOpening();
      store.setState({ isLoadingDetail: true });
      const [agent, schedule] = await Promise.all([getAgent(id), getAgentSchedule(id)]);
      if (!isCurrent()) return false;
      store.setState({ isLoadingDetail: false });
      if (agent.error !== undefined) return refuse(agent, '获取触达智能体失败');
      if (schedule.error !== undefined) return refuse(schedule, '获取触达执行配置失败');
      const { agent_type, user_id } = agent.data;
      if (agent_type !== OUTREACH_AGENT) {
        showGlobalToast('该智能体不是触达类型', 'error');
        return false;
      }
      const me = auth.getState().authData?.userId;
      const form = agentToOutreachForm(agent.data);
      open({
        modalMode: !me || user_id === me ? 'edit' : 'view',
        editingAgent: agent.data,
        form,
        scheduleSettings: settingsOf(schedule.data, form.prompt_slots.schedule.enabled),
      });
      return true;
    },

    async saveForm(editor: OutreachEditor | null): Promise<number | null> {
      if (!editor || store.getState().isSaving || editor.modalMode === 'view') return null;
      change(editor.key, { formSubmitAttempted: true });
      store.setState({ isSaving: true });
      try {
        return await save(editor);
      } finally {
        store.setState({ isSaving: false });
      }
    },
  };
}
