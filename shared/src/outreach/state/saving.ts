import type { StoreApi } from 'zustand';
import { getAgent, getAgentSchedule, updateAgent, updateAgentSchedule } from '@/agents/calls/agents';
import { createOnce, creationMemory, type CreationMemory } from '@/agents/calls/create-once';
import { deepPatch } from '@/agents/model/deep-patch';
import type { AgentSchedule } from '@/agents/model/schedule';
import { changesOf, isAgentFormDirty } from '@/agents/model/unsaved';
import { toUserMessage } from '@/core/errors';
import type { ApiResult, FailedResult } from '@/core/http';
import { readBefore } from '@/core/http/read-before';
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
/** Only what differs from the assistant as it was read. The switch is not part of a save. */
function updateOf(whole: OutreachForm, read: OutreachAssistant) {
  const { prompt_slots, ...form } = prepareOutreachFormForPersist(whole);
  const { enabled: _switch, ...schedule } = prompt_slots.schedule;
  const known: Record<string, unknown> = { ...read.prompt_slots };
  const sections = Object.entries({ ...prompt_slots, schedule });
  return {
    ...form,
    prompt_slots: Object.fromEntries(
      sections.map(([name, section]) => [name, changedFields(section, known[name])]),
    ),
  };
}

/**
 * What was typed, laid over the assistant as other devices have left it. Settings that its answer leaves out stay as they were
 * read before: the usual ones would be saved in their place.
 */
function changesTo(newest: OutreachAssistant, editor: OutreachEditor) {
  const prompt_slots = deepPatch(editor.editingAgent?.prompt_slots ?? {}, newest.prompt_slots ?? {});
  const stored: OutreachAssistant = { ...newest, prompt_slots };
  return updateOf(layOver(agentToOutreachForm(stored), typedInto(editor)), stored);
}

interface Stored {
  agent: OutreachAssistant;
  schedule: AgentSchedule;
}
async function readStored(id: number): Promise<ApiResult<Stored>> {
  const [agent, schedule] = await Promise.all([
    readBefore(() => getAgent<OutreachPromptSlots>(id)),
    readBefore(() => getAgentSchedule(id)),
  ]);
  if (agent.error !== undefined) return agent;
  if (schedule.error !== undefined) return schedule;
  return { data: { agent: agent.data, schedule: schedule.data }, status: 200 };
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
  userId: () => string,
  /** Brings the list up to date with it. */
  listSaved: (agent: OutreachAssistant) => Promise<void>,
) {
  /** By form: the next attempt has to find an assistant that was created although the answer got lost. */
  const creations = new Map<number, CreationMemory>();

  /** Gives the new assistant, or one of an earlier attempt, which the form edits from then on. */
  async function create({ key, form }: OutreachEditor): Promise<ApiResult<OutreachAssistant>> {
    const memory = creations.get(key) ?? creationMemory();
    creations.set(key, memory);
    const answer = await createOnce(outreachFormToCreateRequest(form), userId(), memory);
    if (answer.error !== undefined) return answer;
    const { agent, isNew } = answer.data;
    if (isNew) return { ...answer, data: agent };
    const formSnapshot = agentToOutreachForm(agent);
    change(key, () => ({
      modalMode: 'edit',
      editingAgentId: agent.id,
      editingAgent: agent,
      formSnapshot,
    }));
    return updateAgent<OutreachPromptSlots>(agent.id, updateOf(form, agent));
  }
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

  async function save(sent: OutreachEditor, onRetry?: () => unknown): Promise<number | null> {
    const { key, form, scheduleSettings, settingsSnapshot, editingAgentId: id } = sent;
    const before = knownAgent(sent);
    const stored = id ? await readStored(id) : null;
    if (stored?.error !== undefined) {
      const isStillOpen = () => store.getState().editor?.key === key;
      showGlobalErrorNotice(stored, onRetry ? { onRetry: () => isStillOpen() && onRetry() } : {});
      return null;
    }
    const answer =
      id && stored
        ? await updateAgent<OutreachPromptSlots>(id, changesTo(stored.data.agent, sent))
        : await create(sent);
    if (answer.error !== undefined) {
      showGlobalErrorNotice(answer, { fallback: id ? '更新失败' : '创建失败' });
      return null;
    }
    const agent = answer.data;
    // Pressed meanwhile, in the list or here, the switch is newer than the answer.
    const known = knownAgent(sent);
    const enabled = resolveOutreachScheduleEnabled(known && known !== before ? known : agent);
    // It is written as a whole, and may have been changed elsewhere too.
    const typed = stored
      ? deepPatch(
          agentScheduleToOutreachSettings(stored.data.schedule),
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

  return async (editor: OutreachEditor | null, onRetry?: () => unknown): Promise<number | null> => {
    if (!editor || store.getState().isSaving || editor.modalMode === 'view') return null;
    change(editor.key, () => ({ formSubmitAttempted: true }));
    if (!isComplete(editor) || !isSignatureWhole()) return null;
    store.setState({ isSaving: true });
    try {
      return await save(editor, onRetry);
    } finally {
      store.setState({ isSaving: false });
    }
  };
}
