import type { StoreApi } from 'zustand';
import type { AuthContextValue } from '@/core/auth';
import { createFormSessions } from '@/core/forms/form-sessions';
import type { FormEdits } from '@/core/forms/record-form';
import type { AgentCreateSession, AgentFormValues, AgentState } from './types';

/** In memory, so they outlive the account stores but not the page. */
export const parkedForms = new Map<number, AgentCreateSession>();

/** A smart fill is running, or its result has not been applied yet. */
const hasPendingFill = ({ isExtracting, pendingAutofillResult }: AgentCreateSession): boolean =>
  isExtracting || pendingAutofillResult !== null;

const NEWLY_OPENED = {
  isScheduleLoading: false,
  formSubmitAttempted: false,
  scheduleSubmitAttempted: false,
  formScrollTarget: null,
  smartConfigFiles: [],
  isExtracting: false,
  pendingAutofillResult: null,
};
type Opening = Pick<AgentCreateSession, 'modalMode' | 'recordId' | 'values'>;

export type AgentForms = ReturnType<typeof createForms>;

/** The forms of agents. One with a pending smart fill is parked when it closes, and opens again once there is a result. */
export function createForms(store: StoreApi<AgentState>, auth: StoreApi<AuthContextValue>) {
  const sessions = createFormSessions<AgentFormValues, AgentCreateSession>(store, auth, {
    kind: 'agent',
    parked: parkedForms,
    isBusy: hasPendingFill,
  });
  const current = () => store.getState().editor;

  /** If no form is open, opens one whose smart fill has an unapplied result. */
  function showFillResult(except?: number): void {
    const filled = sessions.all().find((form) => form.pendingAutofillResult && form.key !== except);
    if (filled && !current()) sessions.show(filled);
  }
  /** Closing the open form makes room for such a result. */
  function close(remove: () => void): void {
    const wasOpen = current() !== null;
    remove();
    if (wasOpen) showFillResult();
  }
  const drop = (key: number) => close(() => sessions.drop(key));

  return {
    ...sessions,
    open: (opening: Opening, restored?: FormEdits<AgentFormValues>) =>
      sessions.open({ ...NEWLY_OPENED, ...opening }, restored),
    showFillResult,
    drop,
    dropRecord: (agentId: number) => close(() => sessions.dropRecord(agentId)),
    /** Closes a form and discards its edits, unless a smart fill is pending. */
    close(editor: AgentCreateSession): void {
      if (!hasPendingFill(editor)) return drop(editor.key);
      sessions.show(null);
      showFillResult(editor.key);
    },
    /** Shows a form with a pending smart fill. Other forms stay parked until their agent is opened. */
    restore(): void {
      const editor = current();
      if (editor && !hasPendingFill(editor)) sessions.show(null);
      if (current()) return;
      const filling = sessions.all().find(hasPendingFill);
      if (filling) sessions.show(filling);
    },
  };
}
