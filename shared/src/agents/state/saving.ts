import type { ApiResult, FailedResult } from '@/core/http';
import { readBefore } from '@/core/http/read-before';
import { showGlobalErrorNotice, showGlobalToast } from '@/design/theme';
import { isNativeMobile } from '@/platform/platform';
import { createFormToUpdateRequest } from '../agent-update-request';
import { updateAgent, updateAgentSchedule } from '../calls/agents';
import { createOnce, creationMemory, type CreationMemory } from '../calls/create-once';
import { hasResultNotices } from '../calls/use-result-notices';
import { agentToCreateRequest } from '../model/new-agent';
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
import { typedOver, typedTimetable, type StoredAgentForm } from './typed-over';
import type { AgentCreateSession } from './types';

const hasAppPush = async (): Promise<boolean> => isNativeMobile() && (await hasResultNotices());

interface Around {
  userId: () => string;
  readStored: (id: number, needsSchedule: boolean) => Promise<ApiResult<StoredAgentForm>>;
  onSaved: () => void;
}

/** Saves the form as it stood at the press. Later changes stay in it. */
export function createSaving(openings: Openings, list: AgentList, { userId, readStored, onSaved }: Around) {
  const saving = new Set<number>();
  /** By form: the next attempt has to find an agent that was created although the answer got lost. */
  const creations = new Map<number, CreationMemory>();

  /** Gives the new agent, or one of an earlier attempt, which the form edits from then on. */
  async function create(editor: AgentCreateSession) {
    const { key, createForm } = editor;
    const memory = creations.get(key) ?? creationMemory();
    creations.set(key, memory);
    const request = createFormToUpdateRequest(createForm);
    const answer = await createOnce({ ...createForm, ...request }, userId(), memory);
    if (answer.error !== undefined) return answer;
    const { agent, isNew } = answer.data;
    if (isNew) return { ...answer, data: agent };
    list.add(agent);
    const saved = { form: agentToCreateRequest(agent), schedule: editor.saved.schedule };
    openings.change(key, { modalMode: 'edit', editingAgentId: agent.id, saved });
    return updateAgent<AgentPromptSlots>(agent.id, request);
  }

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
    const refuse = (answer: FailedResult, onRetry?: () => unknown) => {
      const fallback = isNew ? '创建失败' : '更新失败';
      showGlobalErrorNotice(answer, { fallback, ...(onRetry && { onRetry }) });
      return null;
    };
    const hasTimetable = schedule.state === 'ready' || Object.keys(typedTimetable(editor)).length > 0;
    const stored = isNew ? null : await readBefore(() => readStored(editingAgentId, hasTimetable));
    if (stored?.error !== undefined) return refuse(stored, () => save(openings.find(key) ?? null));
    const whole = stored ? typedOver(editor, stored.data) : editor;
    const answer = isNew
      ? await create(editor)
      : await updateAgent<AgentPromptSlots>(editingAgentId, createFormToUpdateRequest(whole.createForm));
    if (answer.error !== undefined) return refuse(answer);
    const agent = answer.data;
    (isNew ? list.add : list.replace)(agent);
    // From here on the form changes this agent, whatever becomes of its timetable.
    openings.change(key, {
      modalMode: 'edit',
      editingAgentId: agent.id,
      formSubmitAttempted: false,
      saved: { ...saved, form: createForm },
    });
    const timetable = hasTimetable && whole.schedule.state === 'ready' ? whole.schedule : null;
    if (timetable && !(await saveSchedule(key, agent, timetable.value, isNew))) return null;
    showGlobalToast('已保存', 'success');
    const now = openings.find(key);
    if (now?.createForm === createForm && now.schedule === schedule) openings.drop(key);
    // Somebody went on writing.
    else if (schedule.state === 'ready')
      openings.change(key, { saved: { form: createForm, schedule: schedule.value } });
    onSaved();
    return agent.id;
  }

  async function save(editor: AgentCreateSession | null): Promise<number | null> {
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
  }
  return save;
}
