import type { StoreApi } from 'zustand';
import type { AuthContextValue } from '@/core/auth';
import { deepPatch } from '../model/deep-patch';
import { changesOf } from '../model/unsaved';
import { applyScheduleEdits, hasUnsavedChanges, scheduleEditsOf, type FormEdits } from './edits';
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
      forms().flatMap((form) => {
        const { editingAgentId: id, createForm, saved } = form;
        if (id === null || !hasUnsavedChanges(form)) return [];
        const edits: FormEdits = {
          form: changesOf(createForm, saved.form),
          schedule: scheduleEditsOf(form),
        };
        return [[id, edits] as const];
      }),
    onRemoteChange(id, edits) {
      for (const form of parked.all(userId))
        if (form.editingAgentId === id && holdsOnlyEdits(form)) parked.remove(form.key);
      const { editor } = getState();
      if (!edits || editor?.editingAgentId !== id || editor.modalMode === 'view' || !holdsOnlyEdits(editor))
        return;
      const createForm = deepPatch(editor.saved.form, edits.form);
      setState({
        editor: { ...editor, createForm, schedule: applyScheduleEdits(editor.schedule, edits.schedule) },
      });
    },
    isSaving: () => forms().some(({ isSaving }) => isSaving),
  });
}
