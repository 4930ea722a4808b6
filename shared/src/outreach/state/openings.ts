import type { StoreApi } from 'zustand';
import { deepPatch } from '@/agents/model/deep-patch';
import type { AuthContextValue } from '@/core/auth';
import { onFirstUse } from '@/platform/on-first-use';
import type { OutreachEditor, OutreachState } from './types';
import { isFormDirty, layOver, typedInto, type TypedChanges } from './unsaved';

export type Openings = ReturnType<typeof createOpenings>;

const withTyped = (
  form: OutreachEditor['form'],
  settings: OutreachEditor['scheduleSettings'],
  typed: TypedChanges,
): Pick<OutreachEditor, 'form' | 'scheduleSettings' | 'isScheduleUnsaved'> => ({
  form: layOver(form, typed),
  scheduleSettings: deepPatch(settings, typed.scheduleSettings),
  isScheduleUnsaved: typed.isScheduleUnsaved,
});

/** Which form is open, and what was left in others. An answer finds the one that it belongs to by its key. */
export function createOpenings(store: StoreApi<OutreachState>, auth: StoreApi<AuthContextValue>) {
  let lastKey = 0;
  /** What was typed and neither saved nor given up when another page or assistant came, by the assistant's id. */
  const unsaved = new Map<number | null, OutreachEditor>();
  /** The same on the device. */
  const keptForms = onFirstUse(async () => {
    const userId = auth.getState().authData?.userId;
    if (!userId) throw new Error('Nobody has signed in yet');
    const { keepTypedForms } = await import('@/agents/state/keep-typed-forms');
    return keepTypedForms<TypedChanges>(auth, 'assistant', {
      subscribe: store.subscribe,
      typed: () =>
        [...unsaved.values(), store.getState().editor].flatMap((editor) =>
          editor?.editingAgentId && isFormDirty(editor)
            ? [[editor.editingAgentId, typedInto(editor)] as const]
            : [],
        ),
      follow(id, typed) {
        unsaved.delete(id);
        const { editor } = store.getState();
        if (!typed || editor?.editingAgentId !== id || editor.modalMode === 'view') return;
        const { formSnapshot, scheduleSettings } = editor;
        // Addresses that the device does not keep stay in the settings.
        store.setState({ editor: { ...editor, ...withTyped(formSnapshot, scheduleSettings, typed) } });
      },
      isSaving: () => store.getState().isSaving,
    });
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
        isScheduleUnsaved: false,
        formSubmitAttempted: false,
        ...(begun && withTyped(form, scheduleSettings, begun)),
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

  return {
    open,
    change,
    /** What was left in its form, before the last start or in another window. */
    findTyped: (id: number): Promise<TypedChanges | undefined> =>
      keptForms()
        .then((find) => find(id))
        .catch(() => undefined),
    /** The assistant is no more, and nobody can save what was typed into its form. */
    forget(id: number): void {
      unsaved.delete(id);
      if (store.getState().editor?.editingAgentId === id) store.setState({ editor: null });
    },
  };
}
