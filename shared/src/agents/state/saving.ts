import type { StoreApi } from 'zustand';
import { showGlobalErrorNotice, showGlobalToast } from '@/design/theme';
import { isNativeMobile } from '@/platform/platform';
import { createFormToUpdateRequest } from '../agent-update-request';
import { createAgent, updateAgent, updateAgentSchedule } from '../calls/agents';
import { hasResultNotices } from '../calls/use-result-notices';
import type { AcquisitionAgent, AgentPromptSlots } from '../model/record';
import type { AgentScheduleUpdate } from '../model/schedule';
import {
  ensureScheduleCronDefault,
  normalizeScheduleNotifyEmail,
  syncAgentScheduleFields,
  validateScheduleForm,
} from '../model/schedule-form';
import { validateAgentForm } from '../model/validation';
import type { AgentList } from './list';
import type { Openings } from './openings';
import { typedOver, type StoredAgentForm } from './typed-over';
import type { AgentCreateSession, AgentState } from './types';

const hasAppPush = async (): Promise<boolean> => isNativeMobile() && (await hasResultNotices());

/** Saves the form as it stood at the press. Whatever happened to it meanwhile stays as it is. */
export function createSaving(
  store: StoreApi<AgentState>,
  openings: Openings,
  list: AgentList,
  readStored: (id: number) => Promise<StoredAgentForm | null>,
) {
  const saving = new Set<number>();

  async function saveSchedule(
    key: number,
    agent: AcquisitionAgent,
    typed: AgentScheduleUpdate,
    isNew: boolean,
  ): Promise<boolean> {
    const schedule = ensureScheduleCronDefault(normalizeScheduleNotifyEmail(typed));
    const { isValid, message } = validateScheduleForm(schedule, { appPushEnabled: await hasAppPush() });
    if (!isValid) {
      openings.change(key, { scheduleSubmitAttempted: true, formScrollTarget: 'schedule' });
      showGlobalToast(message ?? '请完善推送渠道配置', 'error');
      return false;
    }
    const answer = await updateAgentSchedule(agent.id, schedule);
    if (answer.error !== undefined) {
      if (isNew) showGlobalToast('获客任务已创建，但自动运行设置未保存，请重试', 'error');
      else showGlobalErrorNotice(answer, { fallback: '保存自动运行设置失败' });
      return false;
    }
    list.replace(syncAgentScheduleFields(agent, answer.data));
    return true;
  }

  async function send(editor: AgentCreateSession) {
    const { key, modalMode, editingAgentId, createForm, schedule, saved } = editor;
    const isNew = modalMode === 'create' || editingAgentId === null;
    const stored = isNew ? null : await readStored(editingAgentId);
    const whole = stored ? typedOver(editor, stored) : editor;
    const request = createFormToUpdateRequest(whole.createForm);
    const answer = isNew
      ? await createAgent({ ...createForm, ...request })
      : await updateAgent<AgentPromptSlots>(editingAgentId, request);
    if (answer.error !== undefined) {
      showGlobalErrorNotice(answer, { fallback: isNew ? '创建失败' : '更新失败' });
      return null;
    }
    const agent = answer.data;
    (isNew ? list.add : list.replace)(agent);
    // From here on the form changes this agent, whatever becomes of its timetable.
    openings.change(key, {
      modalMode: 'edit',
      editingAgentId: agent.id,
      formSubmitAttempted: false,
      saved: { ...saved, form: createForm },
    });
    const timetable = schedule.state === 'ready' && whole.schedule.state === 'ready' ? whole.schedule : null;
    if (timetable && !(await saveSchedule(key, agent, timetable.value, isNew))) return null;
    showGlobalToast('已保存', 'success');
    const now = openings.find(key);
    if (now?.createForm === createForm && now.schedule === schedule) openings.drop(key);
    // Somebody went on writing.
    else if (schedule.state === 'ready')
      openings.change(key, { saved: { form: createForm, schedule: schedule.value } });
    return agent.id;
  }

  return async function save(editor: AgentCreateSession | null): Promise<number | null> {
    if (!editor || editor.modalMode === 'view' || saving.has(editor.key)) return null;
    if (!validateAgentForm(editor.createForm).isValid) {
      openings.change(editor.key, { formSubmitAttempted: true });
      return null;
    }
    saving.add(editor.key);
    openings.change(editor.key, { isSaving: true });
    try {
      return await send(editor);
    } finally {
      saving.delete(editor.key);
      openings.change(editor.key, { isSaving: false });
    }
  };
}
