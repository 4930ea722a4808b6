import type { StoreApi } from 'zustand';
import { toChangeRequest } from '@/agents/agent-update-request';
import { getAgent, getAgentSchedule, saveSchedule, updateAgent } from '@/agents/calls/agents';
import type { AgentSchedule } from '@/agents/model/schedule';
import { createAgentCreator } from '@/agents/state/create-from-form';
import { toUserMessage } from '@/core/errors';
import type { FormSessions } from '@/core/forms/form-sessions';
import { prepareSave, showSaved, type RecordForm } from '@/core/forms/record-form';
import type { ApiResult, FailedResult } from '@/core/http';
import { showGlobalErrorNotice, showGlobalToast } from '@/design/theme';
import { deepPatch } from '@/platform/deep-patch';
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
import { buildOutreachScheduleUpdate } from '../model/schedule-settings';
import { mustWaitForSignatureUpload } from '../pick-agent-image';
import { resolveOutreachScheduleEnabled } from '../model/work-state';
import { getOutreachFeaturesSnapshot } from './features';
import { toFormValues, withSwitch } from './form-values';
import type { OutreachEditor, OutreachFormValues, OutreachState } from './types';

const isShortForm = () => getOutreachFeaturesSnapshot().flags.form_v2;

/**
 * Builds an update of the assistant with the values that differ from the stored ones. Leaves out the work switch, which is saved as
 * soon as the user presses it (`setAgentScheduleEnabled`).
 */
function buildUpdate(form: OutreachForm, stored: OutreachForm) {
  const edited = withSwitch(form, stored.prompt_slots.schedule.enabled);
  return toChangeRequest(prepareOutreachFormForPersist(edited), prepareOutreachFormForPersist(stored));
}

interface Stored {
  agent: OutreachAssistant;
  schedule: AgentSchedule;
}
/** Sections missing from the response keep their last known values: defaults would look like changes of another device. */
async function readStored(id: number, known: OutreachAssistant | null): Promise<ApiResult<Stored>> {
  const [agent, schedule] = await Promise.all([getAgent<OutreachPromptSlots>(id), getAgentSchedule(id)]);
  if (agent.error !== undefined) return agent;
  if (schedule.error !== undefined) return schedule;
  const prompt_slots = deepPatch(known?.prompt_slots ?? {}, agent.data.prompt_slots ?? {});
  return { data: { agent: { ...agent.data, prompt_slots }, schedule: schedule.data }, status: 200 };
}

interface PreparedSave {
  /** The form to be saved: its `values` replace the stored ones, which are in `saved`. */
  sent: RecordForm<OutreachFormValues>;
  /** Null for a new assistant. */
  storedSchedule: AgentSchedule | null;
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

/**
 * Saves a form as two records: first the assistant, then its schedule, by which the service runs it. The schedule has the settings for
 * notifications (`scheduleSettings`), and copies of the work switch and of the start of the working hours.
 */
export function createSaveAction(
  store: StoreApi<OutreachState>,
  forms: FormSessions<OutreachFormValues, OutreachEditor>,
  userId: () => string,
  /** Updates the list after a save. */
  onSaved: (agent: OutreachAssistant) => Promise<void>,
) {
  const createFromForm = createAgentCreator<OutreachPromptSlots>(userId);

  const create = ({ key, values: { form } }: OutreachEditor) => {
    /** Called if an earlier attempt has already created the agent: the form then edits that one. Returns the changes to save. */
    const continueAsEdit = (earlier: OutreachAssistant) => {
      const stored = agentToOutreachForm(earlier);
      forms.change(key, ({ saved }) => ({
        recordId: earlier.id,
        editingAgent: earlier,
        saved: { ...saved, form: stored },
      }));
      return buildUpdate(form, stored);
    };
    return createFromForm(key, outreachFormToCreateRequest(form), continueAsEdit);
  };
  /** The list's record, which changes when the user pauses or resumes the assistant. */
  const listedAgent = ({ recordId }: OutreachEditor) =>
    store.getState().agents.find(({ id }) => id === recordId);

  function isComplete({ values: { form } }: OutreachEditor): boolean {
    const error = resolveOutreachFirstFieldError(validateOutreachForm(form, { v2Minimal: isShortForm() }));
    if (!error) return true;
    store.getState().onInvalidField?.(error.field);
    showGlobalToast(error.message, 'error');
    return false;
  }

  /** Applies the edits to the newest version of the assistant. Null: it cannot be saved now, and the user knows why. */
  async function prepareUpdate(
    editor: OutreachEditor,
    recordId: number,
    onRetry?: () => unknown,
  ): Promise<PreparedSave | null> {
    const { key, editingAgent } = editor;
    let storedSchedule: AgentSchedule | null = null;
    const prepared = await prepareSave(forms.handleOf(key), editor, async () => {
      const stored = await readStored(recordId, editingAgent);
      if (stored.error !== undefined) return stored;
      const { agent, schedule } = stored.data;
      storedSchedule = schedule;
      return { ...stored, data: toFormValues(agent, schedule) };
    });
    if (!prepared) return null;
    if (prepared.error !== undefined) {
      const isStillOpen = () => store.getState().editor?.key === key;
      showGlobalErrorNotice(prepared, onRetry ? { onRetry: () => isStillOpen() && onRetry() } : {});
      return null;
    }
    return { sent: prepared.data, storedSchedule };
  }

  /** Saves the schedule of an assistant that was just saved, and shows in the form what is stored now. */
  async function sendSchedule(
    { key, recordId }: OutreachEditor,
    { sent, storedSchedule }: PreparedSave,
    agent: OutreachAssistant,
    isSwitchedOn: boolean,
  ): Promise<void> {
    const isNew = recordId === null;
    const handle = forms.handleOf(key);
    // The schedule's copy of the work switch must match the current one.
    const form = withSwitch(agentToOutreachForm(agent), isSwitchedOn);
    const update = buildOutreachScheduleUpdate(form, sent.values.scheduleSettings);
    const schedule = await saveSchedule(agent.id, update, storedSchedule);
    if (schedule.error === undefined) {
      showSaved(handle, sent, { ...toFormValues(agent, schedule.data), form });
      showGlobalToast(isNew ? '已创建' : '已保存', 'success');
    } else {
      showSaved(handle, sent, { form });
      forms.change(key, ({ values }) => ({ values: { ...values, isScheduleUnsaved: true } }));
      warnOfSchedule(schedule, isNew);
    }
  }

  async function send(editor: OutreachEditor, onRetry?: () => unknown): Promise<OutreachAssistant | null> {
    const { key, recordId } = editor;
    const isNew = recordId === null;
    const listedBefore = listedAgent(editor);
    const prepared = isNew
      ? { sent: editor, storedSchedule: null }
      : await prepareUpdate(editor, recordId, onRetry);
    if (!prepared) return null;
    const { values, saved } = prepared.sent;
    const response = isNew
      ? await create(editor)
      : await updateAgent<OutreachPromptSlots>(recordId, buildUpdate(values.form, saved.form));
    if (response.error !== undefined) {
      showGlobalErrorNotice(response, { fallback: isNew ? '创建失败' : '更新失败' });
      return null;
    }
    const agent = response.data;
    forms.change(key, { recordId: agent.id, editingAgent: agent });
    // If the assistant was paused or resumed during the save, the list is newer than the response.
    const listed = listedAgent(editor);
    const newest = listed && listed !== listedBefore ? listed : agent;
    await sendSchedule(editor, prepared, agent, resolveOutreachScheduleEnabled(newest));
    return agent;
  }

  return async (editor: OutreachEditor | null, onRetry?: () => unknown): Promise<number | null> => {
    if (!editor || editor.isReadOnly) return null;
    forms.change(editor.key, { formSubmitAttempted: true });
    if (!isComplete(editor) || mustWaitForSignatureUpload()) return null;
    const agent = await forms.save(editor, () => send(editor, onRetry));
    if (!agent) return null;
    await onSaved(agent);
    if (editor.recordId === null && store.getState().editor?.key === editor.key)
      navigation.navigate(buildOutreachDetailUrl(agent.id), { replace: true });
    return agent.id;
  };
}
