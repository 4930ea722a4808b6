import type { StoreApi } from 'zustand';
import type { AuthContextValue } from '@/core/auth';
import type { FormEdits } from '@/core/forms/form-edits';
import { createFormSessions } from '@/core/forms/form-sessions';
import { discardEdits } from '@/core/forms/record-form';
import type { AgentFormSession, AgentFormValues, AgentState } from './types';

/** In memory, so they outlive the account stores but not the page. */
export const parkedForms = new Map<number, AgentFormSession>();

const NEWLY_OPENED = {
  isScheduleLoading: false,
  formSubmitAttempted: false,
  scheduleSubmitAttempted: false,
  formScrollTarget: null,
  smartConfigFiles: [],
  smartFill: null,
};

export type AgentForms = ReturnType<typeof createForms>;

/** The forms of agents. One with a pending smart fill is parked when it closes, and opens again once there is a result. */
export function createForms(store: StoreApi<AgentState>, auth: StoreApi<AuthContextValue>) {
  const sessions = createFormSessions<AgentFormValues, AgentFormSession>(store, auth, {
    kind: 'agent',
    parked: parkedForms,
    isBusy: ({ smartFill }) => smartFill !== null,
  });
  const current = () => store.getState().editor;

  /** If no form is open, opens one whose smart fill has an unapplied result, but not the one that the user has just closed. */
  function offerFillResult(closedKey?: number): void {
    const filled = sessions
      .all()
      .find(({ key, smartFill }) => smartFill && smartFill !== 'running' && key !== closedKey);
    if (filled && !current()) sessions.show(filled);
  }
  /** Removes forms. If this closes the open one, `offerFillResult` may open another. */
  function removeForms(remove: () => void): void {
    const wasOpen = current() !== null;
    remove();
    if (wasOpen) offerFillResult();
  }
  const drop = (key: number) => removeForms(() => sessions.drop(key));

  return {
    ...sessions,
    current,
    open: (
      recordId: number | null,
      values: AgentFormValues,
      more: { isReadOnly?: boolean; restored?: FormEdits<AgentFormValues> | undefined } = {},
    ) => sessions.open({ ...sessions.newSession(recordId, values), ...NEWLY_OPENED, ...more }),
    offerFillResult,
    drop,
    dropRecord: (agentId: number) => removeForms(() => sessions.dropRecord(agentId)),
    /** Closes a form and discards its edits, except those being saved; with a pending smart fill, it keeps all of them. */
    close(editor: AgentFormSession): void {
      if (!editor.smartFill) {
        if (!editor.saving) return drop(editor.key);
        discardEdits(sessions.handleOf(editor.key), editor.saving);
      }
      sessions.show(null);
      offerFillResult(editor.key);
    },
    /** On entering the page "找客": only a form with a pending smart fill stays open or is reopened. */
    restore(): void {
      const editor = current();
      if (editor && !editor.smartFill) sessions.show(null);
      if (current()) return;
      const filling = sessions.all().find(({ smartFill }) => smartFill);
      if (filling) sessions.show(filling);
    },
  };
}
