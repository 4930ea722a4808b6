import { hasEdits, prepareSave, showSaved, type RecordForm } from '@/core/forms/record-form';
import type { ApiResult } from '@/core/http';
import { showGlobalErrorNotice, showGlobalToast } from '@/design/theme';
import { toChangeRequest, toUpdateRequest } from '../agent-update-request';
import { saveSchedule, updateAgent } from '../calls/agents';
import { hasResultNotices } from '../calls/push-preferences';
import { agentToForm } from '../model/agent-form';
import type { AcquisitionAgent, AgentPromptSlots } from '../model/record';
import { syncAgentScheduleFields, type AgentScheduleUpdate } from '../model/schedule';
import { validateScheduleForm } from '../model/schedule-validation';
import { validateAgentForm } from '../model/validation';
import { createAgentCreator } from './create-from-form';
import type { AgentForms } from './forms';
import type { AgentList } from './list';
import type { AgentFormSession, AgentFormValues } from './types';

interface Dependencies {
  userId: () => string;
  /** Reads the agent and its schedule. A schedule that cannot be read is an error only if it is to be saved. */
  loadStored: (id: number, savesSchedule: boolean) => Promise<ApiResult<AgentFormValues>>;
  onSaved: () => void;
}

/** Creates the function that saves a form as it is when called; edits made during the save stay in the form. */
export function createSaveAction(
  forms: AgentForms,
  list: AgentList,
  { userId, loadStored, onSaved }: Dependencies,
) {
  const createFromForm = createAgentCreator<AgentPromptSlots>(userId);

  /**
   * Creates the agent; `toUpdateRequest` trims its texts. If an earlier attempt has created it although its response was lost, the form
   * continues as its edit form, and only the differences are sent.
   */
  const create = ({ key, values: { form } }: AgentFormSession) =>
    createFromForm(key, { ...form, ...toUpdateRequest(form) }, (earlier) => {
      const stored = agentToForm(earlier);
      list.add(earlier);
      forms.change(key, ({ saved }) => ({
        recordId: earlier.id,
        saved: { ...saved, form: stored },
      }));
      return toChangeRequest(form, stored);
    });

  /** Applies the edits to the newest version of the agent. Null: it cannot be saved now, and the user knows why. */
  async function prepareUpdate(
    editor: AgentFormSession,
    id: number,
    savesSchedule: boolean,
  ): Promise<RecordForm<AgentFormValues> | null> {
    const { key } = editor;
    const prepared = await prepareSave(forms.handleOf(key), editor, () => loadStored(id, savesSchedule));
    if (!prepared) return null;
    if (prepared.error !== undefined) {
      showGlobalErrorNotice(prepared, {
        fallback: '更新失败',
        onRetry: () => save(forms.find(key) ?? null),
      });
      return null;
    }
    return prepared.data;
  }

  /** @param stored null for a new agent */
  async function saveScheduleOf(
    key: number,
    agent: AcquisitionAgent,
    schedule: AgentScheduleUpdate,
    stored: AgentScheduleUpdate | null,
  ): Promise<boolean> {
    const { message } = validateScheduleForm(schedule, { appPushEnabled: await hasResultNotices() });
    if (message !== null) {
      forms.change(key, { scheduleSubmitAttempted: true, formScrollTarget: 'schedule' });
      showGlobalToast(message, 'error');
      return false;
    }
    const response = await saveSchedule(agent.id, schedule, stored);
    if (response.error !== undefined) {
      if (!stored) showGlobalToast('获客任务已创建，但自动运行设置未保存，请重试', 'error');
      else showGlobalErrorNotice(response, { fallback: '保存自动运行设置失败' });
      return false;
    }
    list.replace(syncAgentScheduleFields(agent, response.data));
    return true;
  }

  /** Saves the agent, then its schedule. Returns the agent's id, or null if one of them was not saved. */
  async function send(editor: AgentFormSession): Promise<number | null> {
    const { key, recordId } = editor;
    const isNew = recordId === null;
    // A schedule that failed to load is not saved, unless there are stored edits to it.
    const savesSchedule = editor.values.schedule !== null || editor.restored?.schedule !== undefined;
    /** `values` is what the record shall become, `saved` what it is now. */
    const sent = isNew ? editor : await prepareUpdate(editor, recordId, savesSchedule);
    if (!sent) return null;
    const { form, schedule } = sent.values;
    const response = isNew
      ? await create(editor)
      : await updateAgent<AgentPromptSlots>(recordId, toChangeRequest(form, sent.saved.form));
    if (response.error !== undefined) {
      showGlobalErrorNotice(response, { fallback: isNew ? '创建失败' : '更新失败' });
      return null;
    }
    const agent = response.data;
    if (isNew) list.add(agent);
    else list.replace(agent);
    // The agent exists now, even if saving its schedule fails.
    forms.change(key, { recordId: agent.id, formSubmitAttempted: false });
    const handle = forms.handleOf(key);
    showSaved(handle, sent, { form });
    if (schedule && savesSchedule) {
      const stored = isNew ? null : sent.saved.schedule;
      if (!(await saveScheduleOf(key, agent, schedule, stored))) return null;
      showSaved(handle, sent, { schedule });
    }
    showGlobalToast('已保存', 'success');
    const current = forms.find(key);
    if (current && !hasEdits(current)) forms.drop(key);
    onSaved();
    return agent.id;
  }

  async function save(editor: AgentFormSession | null): Promise<number | null> {
    if (!editor || editor.isReadOnly) return null;
    if (validateAgentForm(editor.values.form).isValid) return forms.save(editor, () => send(editor));
    forms.change(editor.key, { formSubmitAttempted: true });
    return null;
  }
  return save;
}
