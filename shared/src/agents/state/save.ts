import type { ApiResult, FailedResult } from '@/core/http';
import { readBefore } from '@/core/http/read-before';
import { showGlobalErrorNotice, showGlobalToast } from '@/design/theme';
import { isNativeMobile } from '@/platform/platform';
import { isSame } from '@/platform/rebase';
import { createChangeRequest, createFormToUpdateRequest } from '../agent-update-request';
import { saveScheduleChanges, updateAgent, updateAgentSchedule } from '../calls/agents';
import { createOnce, creationMemory, type CreationMemory } from '../calls/create-once';
import { hasResultNotices } from '../calls/use-result-notices';
import { agentToCreateRequest } from '../model/agent-form';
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
import type { FormSessions } from './form-sessions';
import { savedOf, scheduleEditsOf, unsavedEdits, valuesOf, withEdits, type FormValues } from './edits';
import type { AgentCreateSession } from './types';

const hasAppPush = async (): Promise<boolean> => isNativeMobile() && (await hasResultNotices());

interface Dependencies {
  userId: () => string;
  loadStored: (id: number, needsSchedule: boolean) => Promise<ApiResult<FormValues>>;
  onSaved: () => void;
}

/** Creates the function that saves a form as it is when called; edits made during the save stay in the form. */
export function createSaveAction(
  sessions: FormSessions,
  list: AgentList,
  { userId, loadStored, onSaved }: Dependencies,
) {
  /** The keys of forms being saved. */
  const saving = new Set<number>();
  /** By form key: lets a retry find an agent that was created although the response was lost. */
  const creations = new Map<number, CreationMemory>();

  /** Creates the agent, or updates the one that an earlier attempt has created. */
  async function create(editor: AgentCreateSession) {
    const { key, createForm } = editor;
    const memory = creations.get(key) ?? creationMemory();
    creations.set(key, memory);
    const request = createFormToUpdateRequest(createForm);
    const response = await createOnce({ ...createForm, ...request }, userId(), memory);
    if (response.error !== undefined) return response;
    const { agent, isNew } = response.data;
    if (isNew) return { ...response, data: agent };
    list.add(agent);
    const form = agentToCreateRequest(agent);
    const saved = { form, schedule: editor.saved.schedule };
    sessions.change(key, { modalMode: 'edit', editingAgentId: agent.id, saved });
    return updateAgent<AgentPromptSlots>(agent.id, createChangeRequest(createForm, form));
  }

  /** @param stored null for a new agent */
  async function saveSchedule(
    key: number,
    agent: AcquisitionAgent,
    edited: AgentScheduleUpdate,
    stored: AgentScheduleUpdate | null,
  ): Promise<boolean> {
    const schedule = ensureScheduleCronDefault(normalizeScheduleNotifyEmail(edited));
    const { isValid, message } = validateScheduleForm(schedule, { appPushEnabled: await hasAppPush() });
    if (!isValid) {
      sessions.change(key, { scheduleSubmitAttempted: true, formScrollTarget: 'schedule' });
      showGlobalToast(message ?? '请完善推送渠道配置', 'error');
      return false;
    }
    const response = stored
      ? await saveScheduleChanges(agent.id, schedule, stored)
      : await updateAgentSchedule(agent.id, schedule);
    if (response.error !== undefined) {
      if (!stored) showGlobalToast('获客任务已创建，但自动运行设置未保存，请重试', 'error');
      else showGlobalErrorNotice(response, { fallback: '保存自动运行设置失败' });
      return false;
    }
    list.replace(syncAgentScheduleFields(agent, response.data));
    return true;
  }

  /** Saves the agent, then its schedule. Returns the agent's id, or null if one of them was not saved. */
  async function send(editor: AgentCreateSession) {
    const { key, modalMode, editingAgentId, schedule, saved } = editor;
    const isNew = modalMode === 'create' || editingAgentId === null;
    const fail = (response: FailedResult, onRetry?: () => unknown) => {
      const fallback = isNew ? '创建失败' : '更新失败';
      showGlobalErrorNotice(response, { fallback, ...(onRetry && { onRetry }) });
      return null;
    };
    // A schedule that could not be loaded is saved only if the user has edited it.
    const shouldSaveSchedule = schedule.state === 'ready' || scheduleEditsOf(editor) !== undefined;
    // Another device may have changed the agent since it was opened. The edits are applied to its newest version.
    const newestStored = isNew
      ? null
      : await readBefore(() => loadStored(editingAgentId, shouldSaveSchedule));
    if (newestStored?.error !== undefined) return fail(newestStored, () => save(sessions.find(key) ?? null));
    if (newestStored && sessions.receive(key, newestStored.data)) return null;
    const toSave = newestStored ? withEdits(newestStored.data, unsavedEdits(editor)) : editor;
    const response =
      newestStored && !isNew
        ? await updateAgent<AgentPromptSlots>(
            editingAgentId,
            createChangeRequest(toSave.createForm, newestStored.data.createForm),
          )
        : await create(editor);
    if (response.error !== undefined) return fail(response);
    const agent = response.data;
    (isNew ? list.add : list.replace)(agent);
    // The agent exists now, even if saving its schedule fails.
    sessions.change(key, {
      modalMode: 'edit',
      editingAgentId: agent.id,
      formSubmitAttempted: false,
      saved: { ...(sessions.find(key)?.saved ?? saved), form: toSave.createForm },
    });
    const newSchedule = shouldSaveSchedule && toSave.schedule.state === 'ready' ? toSave.schedule : null;
    const storedSchedule = newestStored && savedOf(newestStored.data).schedule;
    if (newSchedule && !(await saveSchedule(key, agent, newSchedule.value, storedSchedule))) return null;
    showGlobalToast('已保存', 'success');
    const current = sessions.find(key);
    if (current && isSame(valuesOf(current), valuesOf(toSave))) sessions.drop(key);
    // The user has edited the form during the save.
    else sessions.change(key, { saved: savedOf(toSave) });
    onSaved();
    return agent.id;
  }

  async function save(editor: AgentCreateSession | null): Promise<number | null> {
    if (!editor || editor.modalMode === 'view' || saving.has(editor.key)) return null;
    if (!validateAgentForm(editor.createForm).isValid) {
      sessions.change(editor.key, { formSubmitAttempted: true });
      return null;
    }
    saving.add(editor.key);
    sessions.change(editor.key, { isSaving: true });
    try {
      return await send(editor);
    } finally {
      saving.delete(editor.key);
      sessions.change(editor.key, { isSaving: false });
    }
  }
  return save;
}
