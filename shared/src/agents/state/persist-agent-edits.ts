import type { StoreApi } from 'zustand';
import type { AuthContextValue } from '@/core/auth';
import { unsavedEdits, withEdits, type FormEdits } from './edits';
import { parked } from './parked';
import { persistFormEdits, type FindStoredEdits } from './persist-form-edits';
import type { AgentCreateSession, AgentState } from './types';

/** Whether the form holds nothing but edits, which are stored on the device too. */
const holdsOnlyEdits = ({ isExtracting, pendingAutofillResult, isSaving }: AgentCreateSession): boolean =>
  !isExtracting && pendingAutofillResult === null && !isSaving;

/** Stores the unsaved edits of the open form and of parked ones on the device. */
export function persistAgentEdits(
  { getState, setState, subscribe }: StoreApi<AgentState>,
  auth: StoreApi<AuthContextValue>,
  userId: string,
): FindStoredEdits<FormEdits> {
  const forms = () => {
    const { editor } = getState();
    return [...parked.all(userId), ...(editor ? [editor] : [])];
  };
  return persistFormEdits(auth, 'agent', {
    subscribe,
    edits: () =>
      forms().flatMap((form) =>
        form.editingAgentId === null ? [] : [[form.editingAgentId, unsavedEdits(form)] as const],
      ),
    onRemoteChange(id, edits) {
      for (const form of parked.all(userId))
        if (form.editingAgentId === id && holdsOnlyEdits(form)) parked.remove(form.key);
      const { editor } = getState();
      if (!edits || editor?.editingAgentId !== id || editor.modalMode === 'view' || !holdsOnlyEdits(editor))
        return;
      const { saved, schedule } = editor;
      setState({ editor: { ...editor, ...withEdits({ createForm: saved.form, schedule }, edits) } });
    },
    isSaving: () => forms().some(({ isSaving }) => isSaving),
  });
}
