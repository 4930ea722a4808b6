import type { StoreApi } from 'zustand';
import { offerNewest } from '@/agents/state/offer-newest';
import type { AuthContextValue } from '@/core/auth';
import { onFirstUse } from '@/platform/on-first-use';
import type { OutreachEditor, OutreachState } from './types';
import { isFormDirty, unsavedEdits, withEdits, type FormEdits, type FormValues } from './edits';

export type FormSessions = ReturnType<typeof createFormSessions>;

/** Manages the open form and the unsaved edits of others. Each opening has a key, by which late responses find it. */
export function createFormSessions(store: StoreApi<OutreachState>, auth: StoreApi<AuthContextValue>) {
  let lastKey = 0;
  /** Forms left with unsaved edits, by assistant id. */
  const unsaved = new Map<number | null, OutreachEditor>();
  /** Loads the function that finds an assistant's unsaved edits on the device. */
  const loadEditsFinder = onFirstUse(async () => {
    const userId = auth.getState().authData?.userId;
    if (!userId) throw new Error('No user is signed in');
    const { persistFormEdits } = await import('@/agents/state/persist-form-edits');
    return persistFormEdits<FormEdits>(auth, 'assistant', {
      subscribe: store.subscribe,
      edits: () =>
        [...unsaved.values(), store.getState().editor].flatMap((editor) =>
          editor?.editingAgentId ? [[editor.editingAgentId, unsavedEdits(editor)] as const] : [],
        ),
      onRemoteChange(id, edits) {
        unsaved.delete(id);
        const { editor } = store.getState();
        if (!edits || editor?.editingAgentId !== id || editor.modalMode === 'view') return;
        const { formSnapshot: form, scheduleSettings } = editor;
        const { isScheduleUnsaved } = edits;
        // Secrets are not stored on the device; the current ones are kept.
        const shown = withEdits({ form, scheduleSettings }, edits);
        store.setState({ editor: { ...editor, ...shown, isScheduleUnsaved } });
      },
      isSaving: () => store.getState().isSaving,
    });
  });

  function open(
    editor: Pick<OutreachEditor, 'modalMode' | 'editingAgent' | 'form' | 'scheduleSettings'>,
    edits?: FormEdits,
  ) {
    const { form, scheduleSettings, editingAgent, modalMode } = editor;
    const { editor: previous } = store.getState();
    if (previous && isFormDirty(previous)) unsaved.set(previous.editingAgentId, previous);
    const id = editingAgent?.id ?? null;
    const restored = modalMode === 'view' ? undefined : unsaved.get(id);
    unsaved.delete(id);
    const editsToApply = restored ? unsavedEdits(restored) : edits;
    lastKey += 1;
    // Keeps the key, so that a save still running finds its form.
    const key = restored?.key ?? lastKey;
    store.setState({
      editor: {
        ...editor,
        key,
        editingAgentId: id,
        formSnapshot: form,
        settingsSnapshot: scheduleSettings,
        isScheduleUnsaved: editsToApply?.isScheduleUnsaved ?? false,
        formSubmitAttempted: false,
      },
    });
    receive(key, { form, scheduleSettings }, editsToApply);
  }
  const find = (key: number): OutreachEditor | undefined =>
    [store.getState().editor, ...unsaved.values()].find((editor) => editor?.key === key) ?? undefined;
  /** Updates the form with this key, whether open or left with unsaved edits. */
  function updateForm(key: number, update: (editor: OutreachEditor) => Partial<OutreachEditor>): void {
    const { editor } = store.getState();
    if (editor?.key === key) return store.setState({ editor: { ...editor, ...update(editor) } });
    const previous = [...unsaved.values()].find((other) => other.key === key);
    if (!previous) return;
    unsaved.delete(previous.editingAgentId);
    const changed = { ...previous, ...update(previous) };
    if (isFormDirty(changed)) unsaved.set(changed.editingAgentId, changed);
  }

  /**
   * Shows the newest values with the user's edits. Where both have changed a field, offers the other value and returns true.
   */
  function receive(key: number, newest: FormValues, stored?: FormEdits): boolean {
    const editor = find(key);
    const edits = stored ?? (editor && unsavedEdits(editor));
    const mine = withEdits(newest, edits);
    const { form: formSnapshot, scheduleSettings: settingsSnapshot } = newest;
    updateForm(key, () => ({ ...mine, formSnapshot, settingsSnapshot }));
    return offerNewest(mine, withEdits(newest, edits, true), (update) => updateForm(key, update));
  }

  return {
    open,
    find,
    receive,
    updateForm,
    /** Unsaved edits stored before a restart or by another window. */
    findStoredEdits: (id: number): Promise<FormEdits | undefined> =>
      loadEditsFinder()
        .then((findEdits) => findEdits(id))
        .catch(() => undefined),
    /** Discards the form of a deleted assistant, which can no longer be saved. */
    discard(id: number): void {
      unsaved.delete(id);
      if (store.getState().editor?.editingAgentId === id) store.setState({ editor: null });
    },
  };
}
