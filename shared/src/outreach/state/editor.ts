import type { StoreApi } from 'zustand';
import {
  createAgent,
  getAgent,
  getAgentSchedule,
  updateAgent,
  updateAgentSchedule,
} from '@/agents/calls/agents';
import { deepPatch } from '@/agents/model/deep-patch';
import { OUTREACH_AGENT } from '@/agents/model/record';
import { changesOf, isAgentFormDirty } from '@/agents/model/unsaved';
import type { AuthContextValue } from '@/core/auth';
import { toUserMessage } from '@/core/errors';
import type { FailedResult } from '@/core/http';
import { showGlobalErrorNotice, showGlobalToast } from '@/design/theme';
import { isRecord } from '@/platform/is-record';
import { latestRun } from '@/platform/latest-run';
import { onFirstUse } from '@/platform/on-first-use';
import { navigation } from '@/routing/navigation';
import { buildOutreachDetailUrl } from '../detail-url';
import { isSwitchedOn, type OutreachAssistant } from '../model/assistant';
import { validateOutreachForm } from '../model/check-form';
import {
  agentToOutreachForm,
  buildDefaultOutreachForm,
  buildDefaultOutreachScheduleSettings,
  outreachFormToCreateRequest,
  prepareOutreachFormForPersist,
} from '../model/default-form';
import type { OutreachForm, OutreachPromptSlots } from '../model/form';
import { resolveOutreachFirstFieldError } from '../model/form-fields';
import { resolveOutreachPoolCapacity } from '../model/pool-capacity';
import { agentScheduleToOutreachSettings, buildOutreachScheduleUpdate } from '../model/schedule-settings';
import { isSignatureWhole } from '../pick-agent-image';
import { getOutreachFeaturesSnapshot } from './features';
import type { OutreachEditor, OutreachState } from './types';
import { isFormDirty, typedInto, type TypedChanges } from './unsaved';

type StoredAssistant = [
  agent: Parameters<typeof agentToOutreachForm>[0],
  schedule: Parameters<typeof agentScheduleToOutreachSettings>[0],
];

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

/** The form of an assistant as the service has it. */
function storedForm(
  ...[agent, schedule]: StoredAssistant
): Pick<OutreachEditor, 'form' | 'scheduleSettings'> {
  const form = agentToOutreachForm(agent);
  const { enabled } = form.prompt_slots.schedule;
  return { form, scheduleSettings: { ...agentScheduleToOutreachSettings(schedule), enabled } };
}

function refuse(answer: FailedResult, fallback: string): false {
  showGlobalErrorNotice(answer, { fallback });
  return false;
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

/** The one assistant in the form: opening, changing and saving it. */
export function createEditorWork(
  store: StoreApi<OutreachState>,
  auth: StoreApi<AuthContextValue>,
  /** Brings the list up to date with it. */
  listSaved: (agent: OutreachAssistant) => Promise<void>,
) {
  const nextOpening = latestRun();
  let lastKey = 0;
  /** What was typed and neither saved nor given up when another page or assistant came, by the assistant's id. */
  const unsaved = new Map<number | null, OutreachEditor>();
  /** The same, from before the last start. */
  const keptForms = onFirstUse(async () => {
    const userId = auth.getState().authData?.userId;
    if (!userId) throw new Error('Nobody has signed in yet');
    const { keepTypedForms } = await import('@/agents/state/keep-typed-forms');
    return keepTypedForms(`assistant_${userId}_`, store.subscribe, () =>
      [...unsaved.values(), store.getState().editor].flatMap((editor) =>
        editor?.editingAgentId && isFormDirty(editor)
          ? [[editor.editingAgentId, typedInto(editor)] as const]
          : [],
      ),
    );
  });

  function open(
    editor: Pick<OutreachEditor, 'modalMode' | 'editingAgent' | 'form' | 'scheduleSettings'>,
    typed?: TypedChanges,
  ) {
    const { form, scheduleSettings, editingAgent, modalMode } = editor;
    const { editor: left } = store.getState();
    if (left && isFormDirty(left)) unsaved.set(left.editingAgentId, left);
    const id = editingAgent?.id ?? null;
    const kept = modalMode === 'view' ? undefined : unsaved.get(id);
    unsaved.delete(id);
    // What was typed comes back, over the assistant as other devices have left it.
    const begun = kept ? typedInto(kept) : typed;
    lastKey += 1;
    store.setState({
      editor: {
        ...editor,
        // A save that is still under way belongs to what comes back.
        key: kept?.key ?? lastKey,
        editingAgentId: id,
        formSnapshot: form,
        settingsSnapshot: scheduleSettings,
        isScheduleUnsaved: begun?.isScheduleUnsaved ?? false,
        formSubmitAttempted: false,
        ...(begun && {
          form: deepPatch(form, begun.form),
          scheduleSettings: deepPatch(scheduleSettings, begun.scheduleSettings),
        }),
      },
    });
  }
  /** Changes the opening with this key, on the screen or left with its edits. */
  function change(key: number, update: (editor: OutreachEditor) => Partial<OutreachEditor>): void {
    const { editor } = store.getState();
    if (editor?.key === key) return store.setState({ editor: { ...editor, ...update(editor) } });
    const left = [...unsaved.values()].find((other) => other.key === key);
    if (!left) return;
    unsaved.delete(left.editingAgentId);
    const changed = { ...left, ...update(left) };
    if (isFormDirty(changed)) unsaved.set(changed.editingAgentId, changed);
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

  async function save(sent: OutreachEditor): Promise<number | null> {
    const { key, form, scheduleSettings, settingsSnapshot, editingAgentId: id } = sent;
    const before = knownAgent(sent);
    const stored = id ? await getAgentSchedule(id) : null;
    const answer = id
      ? await updateAgent<OutreachPromptSlots>(id, updateOf(form, sent.editingAgent))
      : await createAgent(outreachFormToCreateRequest(form));
    if (answer.error !== undefined) {
      showGlobalErrorNotice(answer, { fallback: id ? '更新失败' : '创建失败' });
      return null;
    }
    const agent = answer.data;
    // Pressed meanwhile, in the list or here, the switch is newer than the answer.
    const known = knownAgent(sent);
    const enabled = isSwitchedOn(known && known !== before ? known : agent);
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

  return {
    /** The assistant is no more, and nobody can save what was typed into its form. */
    forget(id: number): void {
      unsaved.delete(id);
      if (store.getState().editor?.editingAgentId === id) store.setState({ editor: null });
      void keptForms().then(
        (kept) => delete kept[id],
        () => undefined,
      );
    },

    initCreateForm(): void {
      nextOpening();
      const { poolTier } = store.getState();
      const form = buildDefaultOutreachForm();
      const capacity = resolveOutreachPoolCapacity(form.prompt_slots);
      const pool_capacity = poolTier?.limit ? Math.min(capacity, poolTier.limit) : capacity;
      store.setState({ isLoadingDetail: false });
      open({
        modalMode: 'create',
        editingAgent: null,
        form: deepPatch(form, { prompt_slots: { schedule: { pool_capacity } } }),
        scheduleSettings: buildDefaultOutreachScheduleSettings(),
      });
    },

    async loadAgentForEdit(id: number): Promise<boolean> {
      const isCurrent = nextOpening();
      store.setState({ isLoadingDetail: true });
      const [agent, schedule] = await Promise.all([getAgent(id), getAgentSchedule(id)]);
      const kept = await keptForms().catch((): Record<string, TypedChanges> => ({}));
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
      const isOwn = !me || user_id === me;
      const typed = isOwn ? kept[id] : undefined;
      delete kept[id];
      open(
        {
          modalMode: isOwn ? 'edit' : 'view',
          editingAgent: agent.data,
          ...storedForm(agent.data, schedule.data),
        },
        typed,
      );
      return true;
    },

    /** What was typed stays, laid over the assistant as other devices have left it. */
    async renewAgent(editor: OutreachEditor | null): Promise<void> {
      const id = editor?.editingAgentId;
      if (!id) return;
      const [agent, schedule] = await Promise.all([getAgent(id), getAgentSchedule(id)]);
      if (agent.error !== undefined) return;
      const editingAgent = agent.data;
      change(editor.key, (now) => {
        const { formSnapshot: first, settingsSnapshot } = now;
        const typed = typedInto(now);
        // Saved or switched meanwhile, the form knows better than this answer.
        const isNewer = store.getState().isSaving || first !== editor.formSnapshot;
        if (schedule.error !== undefined || isNewer) return { editingAgent };
        const { form, scheduleSettings } = storedForm(editingAgent, schedule.data);
        if (!isAgentFormDirty(form, first) && !isAgentFormDirty(scheduleSettings, settingsSnapshot))
          return { editingAgent };
        return {
          editingAgent,
          form: deepPatch(form, typed.form),
          formSnapshot: form,
          scheduleSettings: deepPatch(scheduleSettings, typed.scheduleSettings),
          settingsSnapshot: scheduleSettings,
        };
      });
    },

    async saveForm(editor: OutreachEditor | null): Promise<number | null> {
      if (!editor || store.getState().isSaving || editor.modalMode === 'view') return null;
      change(editor.key, () => ({ formSubmitAttempted: true }));
      if (!isComplete(editor) || !isSignatureWhole()) return null;
      store.setState({ isSaving: true });
      try {
        return await save(editor);
      } finally {
        store.setState({ isSaving: false });
      }
    },
  };
}
