import type { StoreApi } from 'zustand';
import { deepPatch } from '@/agents/model/deep-patch';
import type { AuthContextValue } from '@/core/auth';
import { onFirstUse } from '@/platform/on-first-use';
import type { OutreachEditor, OutreachState } from './types';
import { isFormDirty, applyEdits, editsOf, type FormEdits } from './edits';

export type FormSessions = ReturnType<typeof createFormSessions>;

const withEdits = (
  form: OutreachEditor['form'],
  settings: OutreachEditor['scheduleSettings'],
  edits: FormEdits,
): Pick<OutreachEditor, 'form' | 'scheduleSettings' | 'isScheduleUnsaved'> => ({
  form: applyEdits(form, edits),
  scheduleSettings: deepPatch(settings, edits.scheduleSettings),
  isScheduleUnsaved: edits.isScheduleUnsaved,
});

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
          editor?.editingAgentId && isFormDirty(editor)
            ? [[editor.editingAgentId, editsOf(editor)] as const]
            : [],
        ),
      onRemoteChange(id, edits) {
        unsaved.delete(id);
        const { editor } = store.getState();
        if (!edits || editor?.editingAgentId !== id || editor.modalMode === 'view') return;
        const { formSnapshot, scheduleSettings } = editor;
        // Secrets are not stored on the device; the current ones are kept.
        store.setState({ editor: { ...editor, ...withEdits(formSnapshot, scheduleSettings, edits) } });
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
    // Applies the user's edits on top of the current values.
    const editsToApply = restored ? editsOf(restored) : edits;
    lastKey += 1;
    store.setState({
      editor: {
        ...editor,
        // Keeps the key, so that a save still running finds its form.
        key: restored?.key ?? lastKey,
        editingAgentId: id,
        formSnapshot: form,
        settingsSnapshot: scheduleSettings,
        isScheduleUnsaved: false,
        formSubmitAttempted: false,
        ...(editsToApply && withEdits(form, scheduleSettings, editsToApply)),
      },
    });
  }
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

  return {
    open,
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
