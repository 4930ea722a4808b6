import type { StoreApi } from 'zustand';
import { createChangeRequest } from '@/agents/agent-update-request';
import {
  getAgent,
  getAgentSchedule,
  saveScheduleChanges,
  updateAgent,
  updateAgentSchedule,
} from '@/agents/calls/agents';
import { createOnce, creationMemory, type CreationMemory } from '@/agents/calls/create-once';
import type { AgentSchedule } from '@/agents/model/schedule';
import { toUserMessage } from '@/core/errors';
import type { ApiResult, FailedResult } from '@/core/http';
import { readBefore } from '@/core/http/read-before';
import { showGlobalErrorNotice, showGlobalToast } from '@/design/theme';
import { deepPatch } from '@/platform/deep-patch';
import { rebase } from '@/platform/rebase';
import { navigation } from '@/routing/navigation';
import { buildOutreachDetailUrl } from '../detail-url';
import type { OutreachAssistant } from '../model/assistant';
import { validateOutreachForm } from '../model/check-form';
import {
  agentToOutreachForm,
  outreachFormToCreateRequest,
  prepareOutreachFormForPersist,
} from '../model/default-form';
import type { OutreachForm, OutreachPromptSlots } from '../model/form';
import { resolveOutreachFirstFieldError } from '../model/form-fields';
import { agentScheduleToOutreachSettings, buildOutreachScheduleUpdate } from '../model/schedule-settings';
import { canSaveSignature } from '../pick-agent-image';
import { resolveOutreachScheduleEnabled } from '../model/work-state';
import { getOutreachFeaturesSnapshot } from './features';
import type { FormSessions } from './form-sessions';
import type { OutreachEditor, OutreachState } from './types';
import { storedForm, unsavedEdits, withEdits, type FormValues } from './edits';

const isShortForm = () => getOutreachFeaturesSnapshot().flags.form_v2;

const withSwitch = (form: OutreachForm, enabled: boolean): OutreachForm =>
  deepPatch(form, { prompt_slots: { schedule: { enabled } } });

/** Builds an update with the values that differ from the stored ones. The pause switch is saved separately. */
function buildUpdate(form: OutreachForm, stored: OutreachForm) {
  const edited = withSwitch(form, stored.prompt_slots.schedule.enabled);
  return createChangeRequest(prepareOutreachFormForPersist(edited), prepareOutreachFormForPersist(stored));
}

interface Stored {
  agent: OutreachAssistant;
  schedule: AgentSchedule;
}
/** Sections missing from the response keep their last known values, since defaults would be saved otherwise. */
async function readStored(id: number, known: OutreachAssistant | null): Promise<ApiResult<Stored>> {
  const [agent, schedule] = await Promise.all([
    readBefore(() => getAgent<OutreachPromptSlots>(id)),
    readBefore(() => getAgentSchedule(id)),
  ]);
  if (agent.error !== undefined) return agent;
  if (schedule.error !== undefined) return schedule;
  const prompt_slots = deepPatch(known?.prompt_slots ?? {}, agent.data.prompt_slots ?? {});
  return { data: { agent: { ...agent.data, prompt_slots }, schedule: schedule.data }, status: 200 };
}

/** Reports a saved assistant with a failed schedule in one notice, so that the failure is not overlooked. */
function warnOfSchedule(response: FailedResult, isNew: boolean): void {
  const { message, silent } = toUserMessage(response);
  const isRefused = response.status >= 400 && response.status < 500 && !silent;
  const next = isNew ? '，请重新编辑保存' : '，请重试';
  const reason = isRefused ? `：${message}` : next;
  const saved = isNew ? '助手已创建' : '助手配置已保存';
  showGlobalToast(`${saved}，但通知与执行策略保存失败${reason}`, 'warning');
}

/** What was submitted, with the changes of other devices that the form has received since. */
const withReceived = (
  submitted: FormValues,
  stored: FormValues,
  { formSnapshot, settingsSnapshot }: OutreachEditor,
): FormValues => ({
  form: rebase(stored.form, submitted.form, formSnapshot),
  scheduleSettings: rebase(stored.scheduleSettings, submitted.scheduleSettings, settingsSnapshot),
});

interface Saved {
  agent: OutreachAssistant;
  /** The pause switch. */
  enabled: boolean;
  schedule: ApiResult<AgentSchedule>;
}
/**
 * The changes of a form after a save. Edits made during the save, and settings that were not saved, stay unsaved. A form that
 * was reset meanwhile shows the saved values.
 */
function formAfterSave(
  current: OutreachEditor,
  submitted: FormValues,
  { agent, enabled, schedule }: Saved,
): Partial<OutreachEditor> {
  const formSnapshot = withSwitch(agentToOutreachForm(agent), enabled);
  const isFormUnedited = current.form === current.formSnapshot;
  const form = {
    modalMode: 'edit',
    editingAgentId: agent.id,
    editingAgent: agent,
    form: isFormUnedited ? formSnapshot : rebase(submitted.form, current.form, formSnapshot),
    formSnapshot,
  } as const;
  if (schedule.error !== undefined)
    return {
      ...form,
      scheduleSettings: { ...current.scheduleSettings, enabled },
      settingsSnapshot: { ...current.settingsSnapshot, enabled },
      isScheduleUnsaved: true,
    };
  const settings = { ...agentScheduleToOutreachSettings(schedule.data), enabled };
  const areSettingsUnedited = current.scheduleSettings === current.settingsSnapshot;
  return {
    ...form,
    scheduleSettings: areSettingsUnedited
      ? settings
      : rebase(submitted.scheduleSettings, current.scheduleSettings, settings),
    settingsSnapshot: settings,
    isScheduleUnsaved: false,
  };
}

/** Saves the assistant of a form, then its schedule. */
export function createSaveAction(
  store: StoreApi<OutreachState>,
  { receive, updateForm }: FormSessions,
  userId: () => string,
  /** Updates the list after a save. */
  onSaved: (agent: OutreachAssistant) => Promise<void>,
) {
  /** By form key: lets a retry find an assistant whose creation response was lost. */
  const creations = new Map<number, CreationMemory>();

  /** Creates the assistant, or updates the one created by an earlier attempt, which the form edits from then on. */
  async function create({ key, form }: OutreachEditor): Promise<ApiResult<OutreachAssistant>> {
    const memory = creations.get(key) ?? creationMemory();
    creations.set(key, memory);
    const response = await createOnce(outreachFormToCreateRequest(form), userId(), memory);
    if (response.error !== undefined) return response;
    const { agent, isNew } = response.data;
    if (isNew) return { ...response, data: agent };
    const formSnapshot = agentToOutreachForm(agent);
    updateForm(key, () => ({
      modalMode: 'edit',
      editingAgentId: agent.id,
      editingAgent: agent,
      formSnapshot,
    }));
    return updateAgent<OutreachPromptSlots>(agent.id, buildUpdate(form, formSnapshot));
  }
  /** The list's record, which is updated by every switch. */
  const listedAgent = ({ editingAgentId }: OutreachEditor) =>
    store.getState().agents.find(({ id }) => id === editingAgentId);

  function isComplete({ form }: OutreachEditor): boolean {
    const checked = validateOutreachForm(form, { v2Minimal: isShortForm() });
    if (checked.valid) return true;
    const first = resolveOutreachFirstFieldError(checked);
    if (first) store.getState().onInvalidField?.(first.field);
    showGlobalToast(first?.message ?? '请完善必填项', 'error');
    return false;
  }

  async function save(submitted: OutreachEditor, onRetry?: () => unknown): Promise<number | null> {
    const { key, editingAgentId: id } = submitted;
    const before = listedAgent(submitted);
    const stored = id ? await readStored(id, submitted.editingAgent) : null;
    if (stored?.error !== undefined) {
      const isStillOpen = () => store.getState().editor?.key === key;
      showGlobalErrorNotice(stored, onRetry ? { onRetry: () => isStillOpen() && onRetry() } : {});
      return null;
    }
    const newest = stored && storedForm(stored.data.agent, stored.data.schedule);
    if (newest && receive(key, newest)) return null;
    const toSave = newest ? withEdits(newest, unsavedEdits(submitted)) : submitted;
    const response =
      id && newest
        ? await updateAgent<OutreachPromptSlots>(id, buildUpdate(toSave.form, newest.form))
        : await create(submitted);
    if (response.error !== undefined) {
      showGlobalErrorNotice(response, { fallback: id ? '更新失败' : '创建失败' });
      return null;
    }
    const agent = response.data;
    // If the assistant was paused or resumed during the save, that value is newer than the response.
    const latest = listedAgent(submitted);
    const enabled = resolveOutreachScheduleEnabled(latest && latest !== before ? latest : agent);
    const update = {
      ...buildOutreachScheduleUpdate(agentToOutreachForm(agent), toSave.scheduleSettings),
      enabled,
    };
    const schedule = stored
      ? await saveScheduleChanges(agent.id, update, stored.data.schedule)
      : await updateAgentSchedule(agent.id, update);
    updateForm(key, (current) => {
      const submittedValues = newest ? withReceived(toSave, newest, current) : toSave;
      return formAfterSave(current, submittedValues, { agent, enabled, schedule });
    });
    if (schedule.error === undefined) showGlobalToast(id ? '已保存' : '已创建', 'success');
    else warnOfSchedule(schedule, !id);
    await onSaved(agent);
    if (!id && store.getState().editor?.key === key)
      navigation.navigate(buildOutreachDetailUrl(agent.id), { replace: true });
    return agent.id;
  }

  return async (editor: OutreachEditor | null, onRetry?: () => unknown): Promise<number | null> => {
    if (!editor || store.getState().isSaving || editor.modalMode === 'view') return null;
    updateForm(editor.key, () => ({ formSubmitAttempted: true }));
    if (!isComplete(editor) || !canSaveSignature()) return null;
    store.setState({ isSaving: true });
    try {
      return await save(editor, onRetry);
    } finally {
      store.setState({ isSaving: false });
    }
  };
}
