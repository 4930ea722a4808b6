import type { StoreApi } from 'zustand';
import { deepPatch } from '../model/deep-patch';
import { isAgentFormDirty } from '../model/unsaved';
import type { TypedChanges } from './kept-forms';
import { parked } from './parked';
import { typedTimetable, withTyped } from './typed-over';
import type { AgentCreateSession, AgentState } from './types';

/** What is typed and not saved. */
export const hasUnsavedChanges = ({ modalMode, createForm, schedule, saved }: AgentCreateSession): boolean =>
  modalMode !== 'view' &&
  (isAgentFormDirty(createForm, saved.form) || Object.keys(typedTimetable({ schedule, saved })).length > 0);
const isBeingFilled = ({ isExtracting, pendingAutofillResult }: AgentCreateSession): boolean =>
  isExtracting || pendingAutofillResult !== null;
const isWorthKeeping = (editor: AgentCreateSession): boolean =>
  isBeingFilled(editor) || hasUnsavedChanges(editor);

/** Numbers stay unique for the page: answers may come after the stores have been made anew. */
let lastKey = 0;

type Opening = Pick<AgentCreateSession, 'modalMode' | 'editingAgentId' | 'createForm' | 'schedule'>;
export type Openings = ReturnType<typeof createOpenings>;

/** Which form is open, and which wait. An answer finds the one that it belongs to by its key, wherever that is by then. */
export function createOpenings(store: StoreApi<AgentState>, userId: () => string) {
  const current = () => store.getState().editor;
  const find = (key: number): AgentCreateSession | undefined =>
    current()?.key === key ? (current() ?? undefined) : parked.find(userId(), (draft) => draft.key === key);

  function change(key: number, fields: Partial<AgentCreateSession>): void {
    const editor = current();
    if (editor?.key === key) store.setState({ editor: { ...editor, ...fields } });
    else parked.change(key, fields);
  }
  function keep(): void {
    const editor = current();
    if (editor && isWorthKeeping(editor)) parked.save(editor);
  }
  function park(): void {
    keep();
    store.setState({ editor: null });
  }
  function show(editor: AgentCreateSession): void {
    if (current()?.key === editor.key) return;
    keep();
    parked.remove(editor.key);
    store.setState({ editor });
  }
  /** What a smart fill has found asks to be looked at once nothing else is open. */
  function showWaiting(except?: number): void {
    const waiting = parked.find(userId(), (draft) => !!draft.pendingAutofillResult && draft.key !== except);
    if (waiting && !current()) show(waiting);
  }

  return {
    find,
    change,
    park,
    showWaiting,
    /** `typed` was left in the form before a restart. */
    open(opening: Opening, typed?: TypedChanges): void {
      lastKey += 1;
      const { createForm: form, schedule } = opening;
      show({
        ...opening,
        ...(typed && {
          createForm: deepPatch(form, typed.form),
          schedule: withTyped(schedule, typed.schedule),
        }),
        key: lastKey,
        userId: userId(),
        saved: { form, schedule: schedule.state === 'ready' ? schedule.value : null },
        isSaving: false,
        formSubmitAttempted: false,
        scheduleSubmitAttempted: false,
        formScrollTarget: null,
        smartConfigFiles: [],
        isExtracting: false,
        pendingAutofillResult: null,
      });
    },
    /** Shows what was left in the form of this agent, or of a new one. */
    reopen(agentId: number | null): boolean {
      const isIts = (editor: AgentCreateSession) =>
        editor.editingAgentId === agentId && isWorthKeeping(editor);
      const editor = current();
      const left = editor && isIts(editor) ? editor : parked.find(userId(), isIts);
      if (left) show(left);
      return Boolean(left);
    },
    /** A form that was saved or given up; nothing of it stays. */
    drop(key: number): void {
      parked.remove(key);
      if (current()?.key !== key) return;
      store.setState({ editor: null });
      showWaiting();
    },
    leave(editor: AgentCreateSession): void {
      if (!isBeingFilled(editor)) return this.drop(editor.key);
      park();
      showWaiting(editor.key);
    },
    /** Only a smart fill brings its form to the front. Others wait until their agent is opened. */
    restore(): void {
      const editor = current();
      if (editor && !isBeingFilled(editor)) park();
      if (current()) return;
      const left = parked.find(userId(), isBeingFilled);
      if (left) show(left);
    },
    /** The agent is no more. */
    forget(agentId: number): void {
      const isIts = (editor: AgentCreateSession | null) => editor?.editingAgentId === agentId;
      for (let left = parked.find(userId(), isIts); left; left = parked.find(userId(), isIts))
        parked.remove(left.key);
      const editor = current();
      if (editor && isIts(editor)) this.drop(editor.key);
    },
  };
}
