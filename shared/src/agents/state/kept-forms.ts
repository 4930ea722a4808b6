import type { StoreApi } from 'zustand';
import { keepEntries } from '@/core/storage/kept-entries';
import type { AgentCreateRequest, DeepPartial } from '../model/record';
import type { AgentScheduleUpdate } from '../model/schedule';
import { changesOf, withoutSecrets } from '../model/unsaved';
import { hasUnsavedChanges } from './openings';
import { parked } from './parked';
import type { AgentState } from './types';

/** What differs from the saved agent; the rest may have been changed elsewhere since. */
export interface TypedChanges {
  form: DeepPartial<AgentCreateRequest>;
  schedule: DeepPartial<AgentScheduleUpdate>;
}

/**
 * Keeps on the device what a user has typed into the forms of existing agents and neither saved nor given up. Gives what was
 * there, by agent; an entry is taken out of it once its form is open.
 */
export const keepForms = (
  { getState, subscribe }: StoreApi<AgentState>,
  userId: string,
): Promise<Record<string, TypedChanges>> =>
  new Promise((resolve) => {
    let waiting: Record<string, TypedChanges> = {};
    const typed = () => {
      const { editor } = getState();
      return [...parked.all(userId), ...(editor ? [editor] : [])].flatMap((form) => {
        const { editingAgentId: id, createForm, schedule, saved } = form;
        if (id === null || !hasUnsavedChanges(form)) return [];
        const changes: TypedChanges = {
          form: changesOf(createForm, saved.form),
          schedule:
            schedule.state === 'ready' && saved.schedule ? changesOf(schedule.value, saved.schedule) : {},
        };
        return [[id, withoutSecrets(changes)] as const];
      });
    };
    keepEntries<TypedChanges>({
      prefix: `agent_${userId}_`,
      restore: (found) => resolve((waiting = { ...found })),
      read: () => ({ ...waiting, ...Object.fromEntries(typed()) }),
      subscribe,
    });
  });
