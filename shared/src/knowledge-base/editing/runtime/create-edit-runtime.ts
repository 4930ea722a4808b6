import type { StoreApi } from 'zustand';
import { editErrorText } from '../error-texts';
import { prependHistory } from '../journal/records';
import type { EditAnswer } from '../journal/journal';
import { markAnswered, markQuestionClosed } from '../journal/questions';
import { withRequest, type EditDraft } from '../request/draft';
import type { EditRole, EditRoleTarget } from '../roles';
import type { CommitAction } from '../rows/row';
import { readOlder, resyncEditSession, sendAnswer } from '../service';
import type { RequestStorage } from '../storage';
import { createConnection, type EditConnection } from './connection';
import { createRequestSender } from './request-sender';
import { createRoleStates, type EditState } from './role-states';
import type { UpdateEvents } from './role-stream';
import { createSendTickets } from './send-tickets';
import { createTurnStopper } from './turn-stopper';

/** The requests that the buttons of a commit row send or put into the text field. */
const REQUESTS: Record<Exclude<CommitAction, 'new-chat'>, string> = {
  save: '继续保存刚才的修改',
  retry: '再试一次',
  adjust: '把长期要求缩短或合并，再试一次',
  fix: '继续修改上面的问题，改好后再保存',
};
/** Reasons for refusing an answer that mean that its question is closed. */
const CLOSED_REASONS = ['conflict', 'invalid_argument', 'not_found'];

/**
 * One instance per window and owner of a knowledge base. It outlives the panel, so that requests continue. Late responses are
 * written to the role that they belong to; an action applies to the role that was visible when it was called.
 */
export interface EditRuntime {
  readonly store: StoreApi<EditState>;
  /**
   * Sets the visible page and whether the panel is open. Connects when necessary; closing the panel keeps the
   * connection.
   */
  follow(view: { target: EditRoleTarget | null; open: boolean }): void;
  /** Stores a changed draft. */
  updateDraft(draft: EditDraft): void;
  /** Sends the draft. */
  send(): Promise<void>;
  stop(): Promise<void>;
  newChat(): Promise<void>;
  resync(): Promise<void>;
  /** Loads the conversation again after a failure. */
  reconnect(): Promise<void>;
  answer(callId: string, answers: readonly EditAnswer[]): Promise<void>;
  loadOlder(): Promise<void>;
  commitAction(action: CommitAction): Promise<void>;
  focusTextField(): void;
  /** Hides the panel. Requests continue, and the runtime can be used again. */
  leavePage(): void;
}

interface EditRuntimeOptions extends Pick<UpdateEvents, 'onPublished'> {
  storage: RequestStorage;
  toast(text: string): void;
}

export function createEditRuntime({ storage, onPublished, toast }: EditRuntimeOptions): EditRuntime {
  const states = createRoleStates(storage, toast);
  const { store, stateOf, change, changeJournal } = states;
  const connections = new Map<EditRole, EditConnection>();
  function connectionOf(role: EditRole): EditConnection {
    let connection = connections.get(role);
    if (!connection) {
      connection = createConnection(states, role, {
        onPublished(event) {
          void tickets.updateRevisions(role);
          onPublished(event);
        },
        onUpdate,
        onReplace: tickets.endedConversation.returnUnfinished,
      });
      connections.set(role, connection);
    }
    return connection;
  }
  function onUpdate(role: EditRole): void {
    stopper.check(role);
    tickets.check(role);
    closeUnused();
  }
  /** Closes the streams of roles that the user has left, once their requests are finished. */
  function closeUnused(): void {
    for (const [role, connection] of connections)
      if (role !== states.currentRole() && !stateOf(role).journal.running && !tickets.isWaiting(role))
        connection.close();
  }
  const stopper = createTurnStopper(states);
  const tickets = createSendTickets(states);
  const sender = createRequestSender(states, connectionOf, stopper, tickets);

  /**
   * Runs an action for the role that is visible when it is called, even if another one is visible by the time the
   * response arrives.
   */
  const forVisibleRole =
    <Args extends unknown[]>(action: (role: EditRole, ...args: Args) => Promise<unknown> | void) =>
    async (...args: Args): Promise<void> => {
      const role = states.currentRole();
      if (role) await action(role, ...args);
    };

  const newChat = forVisibleRole(async (role) => {
    // Only the whole conversation shows whether a request is unfinished.
    const connection = connectionOf(role);
    await connection.catchUp();
    tickets.endedConversation.adoptUnfinished(role);
    const failure = await connection.startSession();
    change(role, failure ? { error: editErrorText(failure) } : { error: '', phase: 'ready' });
    // If the service has kept the conversation because it is empty, `onReplace` was not called.
    if (!failure) tickets.endedConversation.returnUnfinished(role, stateOf(role).journal.sessionId);
    // The pressed button may have disappeared with the old conversation.
    if (!failure && states.currentRole() === role) states.focusTextField();
  });
  function follow({ target, open }: Parameters<EditRuntime['follow']>[0]): void {
    const { disabled } = store.getState();
    const role = target?.editable && !disabled ? target.role : null;
    store.setState({ target: role ? target : null, open: open && role !== null });
    if (role && !store.getState().roles[role]) change(role, {});
    closeUnused();
    // An open stream stays open while the panel is closed.
    if (role && open && !connectionOf(role).isOpen()) void connectionOf(role).connect();
  }

  return {
    store,
    follow,
    updateDraft: (draft) => {
      const role = states.currentRole();
      if (role) states.saveDraft(role, draft);
    },
    send: forVisibleRole((role) => {
      // A document's conversation is only about that document.
      const pagePath = role === 'wiki' ? store.getState().target?.pagePath : null;
      return sender.send(role, stateOf(role).draft, pagePath);
    }),
    stop: forVisibleRole(stopper.stop),
    newChat,
    reconnect: forVisibleRole((role) => connectionOf(role).connect()),
    resync: forVisibleRole(async (role) => {
      change(role, { error: '' });
      const response = await resyncEditSession(role);
      if (!response.success) {
        change(role, { error: editErrorText(response) });
        toast('重新同步没有成功，可以开一个新对话');
      } else if (states.currentRole() === role) {
        await connectionOf(role).connect();
        states.focusTextField();
      }
    }),
    answer: forVisibleRole(async (role, callId, answers) => {
      if (stateOf(role).answering.includes(callId) || stateOf(role).journal.questions[callId]?.resolved)
        return;
      change(role, { answering: [...stateOf(role).answering, callId], error: '' });
      const response = await sendAnswer(role, callId, answers);
      change(role, { answering: stateOf(role).answering.filter((id) => id !== callId) });
      const { journal } = stateOf(role);
      if (response.success) changeJournal(role, markAnswered(journal, callId, answers));
      else if (response.status !== 409 && !CLOSED_REASONS.includes(response.reason ?? ''))
        states.showError(role, editErrorText(response));
      else if (!journal.questions[callId]?.resolved) {
        changeJournal(role, markQuestionClosed(journal, callId));
        change(role, { error: '这个问题已经失效了' });
      }
    }),
    loadOlder: forVisibleRole(async (role) => {
      const { journal, loadingOlder } = stateOf(role);
      if (!journal.hasMore || loadingOlder) return;
      change(role, { loadingOlder: true });
      const response = await readOlder(role, journal.cursor, journal.oldestSeq);
      change(role, { loadingOlder: false });
      const current = stateOf(role).journal;
      if (!response.success) change(role, { error: editErrorText(response) });
      else if (current.sessionId === journal.sessionId)
        changeJournal(role, prependHistory(current, response.data));
    }),
    commitAction: forVisibleRole(async (role, action) => {
      if (action === 'new-chat') return newChat();
      const request = { text: REQUESTS[action], quotes: [] };
      if (action === 'save' || action === 'retry') return sender.send(role, request);
      states.saveDraft(role, withRequest(stateOf(role).draft, request));
      states.focusTextField();
    }),
    focusTextField: states.focusTextField,
    leavePage: () => follow({ target: null, open: false }),
  };
}
