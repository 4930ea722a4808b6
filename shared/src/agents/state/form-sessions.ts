import type { StoreApi } from 'zustand';
import { savedOf, unsavedEdits, withEdits, type FormEdits, type FormValues } from './edits';
import { offerNewest } from './offer-newest';
import { parked } from './parked';
import type { AgentCreateSession, AgentState } from './types';

/** A smart fill is running, or its result has not been applied yet. */
const hasPendingFill = ({ isExtracting, pendingAutofillResult }: AgentCreateSession): boolean =>
  isExtracting || pendingAutofillResult !== null;
const needsParking = (editor: AgentCreateSession): boolean =>
  hasPendingFill(editor) || unsavedEdits(editor) !== undefined;

/** Keys are unique for the page, since responses may arrive after the stores were recreated. */
let lastKey = 0;

type Opening = Pick<AgentCreateSession, 'modalMode' | 'editingAgentId' | 'createForm' | 'schedule'>;
export type FormSessions = ReturnType<typeof createFormSessions>;

/**
 * Manages the open form and the parked ones, which were left with unsaved edits or a pending smart fill. Late responses
 * find their form by its key.
 */
export function createFormSessions(store: StoreApi<AgentState>, userId: () => string) {
  const current = () => store.getState().editor;
  const find = (key: number): AgentCreateSession | undefined =>
    current()?.key === key ? (current() ?? undefined) : parked.find(userId(), (draft) => draft.key === key);

  function change(key: number, fields: Partial<AgentCreateSession>): void {
    const editor = current();
    if (editor?.key === key) store.setState({ editor: { ...editor, ...fields } });
    else parked.change(key, fields);
  }
  /**
   * Shows the newest values with the user's edits. Where both have changed a field, offers the other value and returns true.
   */
  function receive(key: number, newest: FormValues, stored?: FormEdits): boolean {
    const session = find(key);
    if (!session) return false;
    const edits = stored ?? unsavedEdits(session);
    const mine = withEdits(newest, edits);
    change(key, { ...mine, saved: savedOf(newest) });
    return offerNewest(mine, withEdits(newest, edits, true), (update) => {
      const latest = find(key);
      if (latest) change(key, update(latest));
    });
  }
  function parkIfNeeded(): void {
    const editor = current();
    if (editor && needsParking(editor)) parked.save(editor);
  }
  function park(): void {
    parkIfNeeded();
    store.setState({ editor: null });
  }
  function show(editor: AgentCreateSession): void {
    if (current()?.key === editor.key) return;
    parkIfNeeded();
    parked.remove(editor.key);
    store.setState({ editor });
  }
  /** If no form is open, opens one whose smart fill has an unapplied result. */
  function showFillResult(except?: number): void {
    const filled = parked.find(userId(), (draft) => !!draft.pendingAutofillResult && draft.key !== except);
    if (filled && !current()) show(filled);
  }

  return {
    find,
    change,
    receive,
    park,
    showFillResult,
    /** Opens a form, with `edits` stored before a restart. */
    open(opening: Opening, edits?: FormEdits): void {
      lastKey += 1;
      show({
        ...opening,
        key: lastKey,
        userId: userId(),
        saved: savedOf(opening),
        isSaving: false,
        formSubmitAttempted: false,
        scheduleSubmitAttempted: false,
        formScrollTarget: null,
        smartConfigFiles: [],
        isExtracting: false,
        pendingAutofillResult: null,
      });
      if (edits) receive(lastKey, opening, edits);
    },
    /** Reopens the parked form of this agent, or of a new one (null); returns whether there was one. */
    reopen(agentId: number | null): boolean {
      const isMatch = (editor: AgentCreateSession) =>
        editor.editingAgentId === agentId && needsParking(editor);
      const editor = current();
      const session = editor && isMatch(editor) ? editor : parked.find(userId(), isMatch);
      if (session) show(session);
      return Boolean(session);
    },
    /** Removes a form that was saved or discarded. */
    drop(key: number): void {
      parked.remove(key);
      if (current()?.key !== key) return;
      store.setState({ editor: null });
      showFillResult();
    },
    /** Closes a form. It is parked only while a smart fill is pending. */
    close(editor: AgentCreateSession): void {
      if (!hasPendingFill(editor)) return this.drop(editor.key);
      park();
      showFillResult(editor.key);
    },
    /** Shows a form with a pending smart fill. Other forms stay parked until their agent is opened. */
    restore(): void {
      const editor = current();
      if (editor && !hasPendingFill(editor)) park();
      if (current()) return;
      const filling = parked.find(userId(), hasPendingFill);
      if (filling) show(filling);
    },
    /** Removes all forms of a deleted agent. */
    removeAgent(agentId: number): void {
      for (const session of parked.all(userId()))
        if (session.editingAgentId === agentId) parked.remove(session.key);
      const editor = current();
      if (editor?.editingAgentId === agentId) this.drop(editor.key);
    },
  };
}
