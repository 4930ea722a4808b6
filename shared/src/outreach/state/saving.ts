import type { StoreApi } from 'zustand';
import {
  createAgent,
  getAgent,
  getAgentSchedule,
  updateAgent,
  updateAgentSchedule,
} from '@/agents/calls/agents';
import { deepPatch } from '@/agents/model/deep-patch';
import { changesOf, isAgentFormDirty } from '@/agents/model/unsaved';
import { toUserMessage } from '@/core/errors';
import type { FailedResult } from '@/core/http';
import { showGlobalErrorNotice, showGlobalToast } from '@/design/theme';
import { isRecord } from '@/platform/is-record';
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
import { isSignatureWhole } from '../pick-agent-image';
import { resolveOutreachScheduleEnabled } from '../model/work-state';
import { getOutreachFeaturesSnapshot } from './features';
import type { Openings } from './openings';
import type { OutreachEditor, OutreachState } from './types';
import { layOver, typedInto } from './unsaved';

const isShortForm = () => getOutreachFeaturesSnapshot().flags.form_v2;

/** The fields of a section that differ from those that were read, each of them whole. */
function changedFields(section: object, read: unknown) {
  const known = isRecord(read) ? read : {};
  const isChanged = ([name, value]: [string, unknown]) => isAgentFormDirty(value, known[name]);
  return Object.fromEntries(Object.entries(section).filter(isChanged));
}
/**
 * What a save changes of the assistant as it was read: the rest may have been changed on another device since. So may the
 * switch, which is no part of a save.
 */
function updateOf(whole: OutreachForm, read: OutreachAssistant | null) {
  const { prompt_slots, ...form } = prepareOutreachFormForPersist(whole);
  const { enabled: _switch, ...schedule } = prompt_slots.schedule;
  const known: Record<string, unknown> = { ...read?.prompt_slots };
  const sections = Object.entries({ ...prompt_slots, schedule });
  return {
    ...form,
    prompt_slots: Object.fromEntries(
      sections.map(([name, section]) => [name, changedFields(section, known[name])]),
    ),
  };
}

/** What was typed, over the assistant as other devices have left it; without an answer, over the one that was read. */
async function asItStands(id: number, editor: OutreachEditor): Promise<ReturnType<typeof updateOf>> {
  const { data, error } = await getAgent<OutreachPromptSlots>(id);
  return error === undefined
    ? updateOf(layOver(agentToOutreachForm(data), typedInto(editor)), data)
    : updateOf(editor.form, editor.editingAgent);
}

/** One notice for both, or the user would read of the success alone. */
function warnOfSchedule(answer: FailedResult, isNew: boolean): void {
  const { message, silent } = toUserMessage(answer);
  const isRefused = answer.status >= 400 && answer.status < 500 && !silent;
  const next = isNew ? '，请重新编辑保存' : '，请重试';
  const reason = isRefused ? `：${message}` : next;
  const saved = isNew ? '助手已创建' : '助手配置已保存';
  showGlobalToast(`${saved}，但通知与执行策略保存失败${reason}`, 'warning');
}

/** Writes the assistant of a form, and its timetable after it. */
export function createSaving(
  store: StoreApi<OutreachState>,
  { change }: Openings,
  /** Brings the list up to date with it. */
  listSaved: (agent: OutreachAssistant) => Promise<void>,
) {
  /** As the list has it, which every press of a switch renews. */
  const knownAgent = ({ editingAgentId }: OutreachEditor) =>
    store.getState().agents.find(({ id }) => id === editingAgentId);

  function isComplete({ form }: OutreachEditor): boolean {
    const checked = validateOutreachForm(form, { v2Minimal: isShortForm() });
    if (checked.valid) return true;
    const first = resolveOutreachFirstFieldError(checked);
    if (first) store.getState().onInvalidField?.(first.field);
    showGlobalToast(first?.message ?? '请完善必填项', 'error');
    return false;
  }

  async function save(sent: OutreachEditor): Promise<number | null> {
    const { key, form, scheduleSettings, settingsSnapshot, editingAgentId: id } = sent;
    const before = knownAgent(sent);
    const [stored, update] = id
      ? await Promise.all([getAgentSchedule(id), asItStands(id, sent)])
      : [null, null];
    const answer =
      id && update
        ? await updateAgent<OutreachPromptSlots>(id, update)
        : await createAgent(outreachFormToCreateRequest(form));
    if (answer.error !== undefined) {
      showGlobalErrorNotice(answer, { fallback: id ? '更新失败' : '创建失败' });
      return null;
    }
    const agent = answer.data;
    // Pressed meanwhile, in the list or here, the switch is newer than the answer.
    const known = knownAgent(sent);
    const enabled = resolveOutreachScheduleEnabled(known && known !== before ? known : agent);
    // It is written as a whole, and may have been changed elsewhere too.
    const typed =
      stored && stored.error === undefined
        ? deepPatch(
            agentScheduleToOutreachSettings(stored.data),
            changesOf(scheduleSettings, settingsSnapshot),
          )
        : scheduleSettings;
    const saved = await updateAgentSchedule(agent.id, {
      ...buildOutreachScheduleUpdate(agentToOutreachForm(agent), typed),
      enabled,
    });
    const withSwitch = (value: OutreachForm) => deepPatch(value, { prompt_slots: { schedule: { enabled } } });
    const formSnapshot = withSwitch(agentToOutreachForm(agent));
    const settings =
      saved.error === undefined ? { ...agentScheduleToOutreachSettings(saved.data), enabled } : null;
    // What was typed meanwhile stays, and stays unsaved; so do settings that were not saved. A form that was reset
    // meanwhile shows what is saved now.
    change(key, (now) => ({
      modalMode: 'edit',
      editingAgentId: agent.id,
      editingAgent: agent,
      form: now.form === form || now.form === now.formSnapshot ? formSnapshot : withSwitch(now.form),
      formSnapshot,
      scheduleSettings:
        settings && [scheduleSettings, now.settingsSnapshot].includes(now.scheduleSettings)
          ? settings
          : { ...now.scheduleSettings, enabled },
      settingsSnapshot: settings ?? { ...now.settingsSnapshot, enabled },
      isScheduleUnsaved: !settings,
    }));
    if (saved.error === undefined) showGlobalToast(id ? '已保存' : '已创建', 'success');
    else warnOfSchedule(saved, !id);
    await listSaved(agent);
    if (!id && store.getState().editor?.key === key)
      navigation.navigate(buildOutreachDetailUrl(agent.id), { replace: true });
    return agent.id;
  }

  return async (editor: OutreachEditor | null): Promise<number | null> => {
    if (!editor || store.getState().isSaving || editor.modalMode === 'view') return null;
    change(editor.key, () => ({ formSubmitAttempted: true }));
    if (!isComplete(editor) || !isSignatureWhole()) return null;
    store.setState({ isSaving: true });
    try {
      return await save(editor);
    } finally {
      store.setState({ isSaving: false });
    }
  };
}
