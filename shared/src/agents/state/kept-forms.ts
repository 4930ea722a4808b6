import type { StoreApi } from 'zustand';
import type { AuthContextValue } from '@/core/auth';
import type { AgentCreateRequest, DeepPartial } from '../model/record';
import type { AgentScheduleUpdate } from '../model/schedule';
import { deepPatch } from '../model/deep-patch';
import { changesOf } from '../model/unsaved';
import { keepTypedForms, type FindTyped } from './keep-typed-forms';
import { hasUnsavedChanges } from './openings';
import { parked } from './parked';
import { typedTimetable, withTyped } from './typed-over';
import type { AgentCreateSession, AgentState } from './types';

/** What differs from the saved agent; the rest may have been changed elsewhere since. */
export interface TypedChanges {
  form: DeepPartial<AgentCreateRequest>;
  schedule: DeepPartial<AgentScheduleUpdate>;
}

/** The device has it, too. */
const isOnlyTyped = ({ isExtracting, pendingAutofillResult, isSaving }: AgentCreateSession): boolean =>
  !isExtracting && pendingAutofillResult === null && !isSaving;

export function keepForms(
  { getState, setState, subscribe }: StoreApi<AgentState>,
  auth: StoreApi<AuthContextValue>,
  userId: string,
): FindTyped<TypedChanges> {
  const forms = () => {
    const { editor } = getState();
    return [...parked.all(userId), ...(editor ? [editor] : [])];
  };
  return keepTypedForms(auth, 'agent', {
    subscribe,
    typed: () =>
      forms().flatMap((form) => {
        const { editingAgentId: id, createForm, saved } = form;
        if (id === null || !hasUnsavedChanges(form)) return [];
        const changes: TypedChanges = {
          form: changesOf(createForm, saved.form),
          schedule: typedTimetable(form),
        };
        return [[id, changes] as const];
      }),
    follow(id, changes) {
      for (const form of parked.all(userId))
        if (form.editingAgentId === id && isOnlyTyped(form)) parked.remove(form.key);
      const { editor } = getState();
      if (!changes || editor?.editingAgentId !== id || editor.modalMode === 'view' || !isOnlyTyped(editor))
        return;
      const createForm = deepPatch(editor.saved.form, changes.form);
      setState({ editor: { ...editor, createForm, schedule: withTyped(editor.schedule, changes.schedule) } });
    },
    isSaving: () => forms().some(({ isSaving }) => isSaving),
  });
}
