import type { StoreApi } from 'zustand';
import type { AgentCreateRequest, DeepPartial } from '../model/record';
import type { AgentScheduleUpdate } from '../model/schedule';
import { changesOf } from '../model/unsaved';
import { keepTypedForms } from './keep-typed-forms';
import { hasUnsavedChanges } from './openings';
import { parked } from './parked';
import type { AgentState } from './types';

/** What differs from the saved agent; the rest may have been changed elsewhere since. */
export interface TypedChanges {
  form: DeepPartial<AgentCreateRequest>;
  schedule: DeepPartial<AgentScheduleUpdate>;
}

export const keepForms = (
  { getState, subscribe }: StoreApi<AgentState>,
  userId: string,
): Promise<Record<string, TypedChanges>> =>
  keepTypedForms(`agent_${userId}_`, subscribe, () => {
    const { editor } = getState();
    return [...parked.all(userId), ...(editor ? [editor] : [])].flatMap((form) => {
      const { editingAgentId: id, createForm, schedule, saved } = form;
      if (id === null || !hasUnsavedChanges(form)) return [];
      const changes: TypedChanges = {
        form: changesOf(createForm, saved.form),
        schedule:
          schedule.state === 'ready' && saved.schedule ? changesOf(schedule.value, saved.schedule) : {},
      };
      return [[id, changes] as const];
    });
  });
