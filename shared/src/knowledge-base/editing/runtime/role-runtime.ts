import { editErrorText } from '../error-texts';
import type { EditAnswer } from '../journal/journal';
import { markQuestionClosed } from '../journal/questions';
import { withRequest } from '../request/draft';
import type { EditRole } from '../roles';
import type { CommitAction } from '../rows/row';
import { resyncEditSession, sendAnswer } from '../service';
import { createConnection } from './connection';
import { createRequestSender } from './request-sender';
import { createRoleStore, type PanelContext } from './role-store';
import { loadOlder } from './role-stream';
import { createSendTickets } from './send-tickets';
import { createTurnStopper } from './turn-stopper';

/** The requests that the buttons of a commit row send or put into the text field. */
export const REQUESTS: Record<Exclude<CommitAction, 'new-chat'>, string> = {
  save: '继续保存刚才的修改',
  retry: '再试一次',
  adjust: '把长期要求缩短或合并，再试一次',
  fix: '继续修改上面的问题，改好后再保存',
};
/** Reasons for refusing an answer that mean that its question is closed. */
const CLOSED_REASONS = ['conflict', 'invalid_argument', 'not_found'];

/** The user's actions in the conversation about one role. */
export interface RoleActions {
  /** Sends the draft. */
  send(): Promise<void>;
  stop(): Promise<void>;
  newChat(): Promise<void>;
  /** Lets the service restore a conversation that cannot continue (phase "resync"). */
  resync(): Promise<void>;
  /** Loads the conversation again after a failure. */
  reconnect(): Promise<void>;
  answer(callId: string, answers: readonly EditAnswer[]): Promise<void>;
  loadOlder(): Promise<void>;
  commitAction(action: CommitAction): Promise<void>;
}

export function createRoleRuntime(context: PanelContext, role: EditRole) {
  const store = createRoleStore(context, role);
  const stopper = createTurnStopper(store);
  const tickets = createSendTickets(store);
  const connection = createConnection(store, {
    onPublished(changedRole) {
      // Requests whose turn has not started have no part in this revision; only a later one can contain their changes.
      void tickets.noteRevisionBeforeTurn();
      store.onPublished(changedRole);
    },
    onUpdate() {
      stopper.runPendingStop();
      tickets.check();
      disconnectIfLeft();
    },
    onReplace: tickets.returnUnfinished,
  });
  const sendRequest = createRequestSender(store, connection, stopper, tickets);

  /** Closes the stream after the user has left the role, once its requests are finished. */
  function disconnectIfLeft(): void {
    if (!store.isVisible() && !store.state.journal.running && !tickets.hasAnyRunning()) connection.close();
  }

  /** Starts a new conversation. The service deletes the old one, so its unfinished requests move to the text field. */
  async function newChat(): Promise<void> {
    // An outdated journal does not tell which requests are unfinished.
    await connection.catchUp();
    const { sessionId } = store.state.journal;
    tickets.storeUnfinished();
    // Calls `onReplace`, which moves them.
    const failure = await connection.startSession();
    if (failure) {
      store.change({ error: editErrorText(failure) });
      return;
    }
    store.change({ error: '', phase: 'ready' });
    // The service keeps an empty conversation; `onReplace` was not called then.
    if (store.state.journal.sessionId === sessionId) tickets.returnUnfinished(sessionId);
    // The pressed button may have disappeared with the old conversation.
    store.focusTextField();
  }

  const actions: RoleActions = {
    send() {
      const { target } = store.panel.getState();
      // A document's conversation is only about that document.
      return sendRequest(store.state.draft, role === 'wiki' ? target?.pagePath : null);
    },
    stop: stopper.stop,
    newChat,
    async resync() {
      store.change({ error: '' });
      const response = await resyncEditSession(role);
      if (!response.success) {
        store.change({ error: editErrorText(response) });
        store.toast('重新同步没有成功，可以开一个新对话');
        return;
      }
      await connection.connect();
      store.focusTextField();
    },
    reconnect: connection.connect,
    async answer(callId, answers) {
      const isOpen = () => store.state.journal.questions[callId]?.state === 'open';
      if (store.state.answering.includes(callId) || !isOpen()) return;
      store.change({ answering: [...store.state.answering, callId], error: '' });
      const response = await sendAnswer(role, callId, answers);
      const { journal, answering } = store.state;
      store.change({ answering: answering.filter((id) => id !== callId) });
      if (response.success) {
        store.change({ journal: markQuestionClosed(journal, callId, 'answered', answers) });
        return;
      }
      const isClosed = response.status === 409 || CLOSED_REASONS.includes(response.reason ?? '');
      if (!isClosed) store.showError(editErrorText(response));
      else if (isOpen())
        store.change({
          journal: markQuestionClosed(journal, callId, 'cancelled'),
          error: '这个问题已经失效了',
        });
    },
    async loadOlder() {
      store.change({ error: '' });
      const failure = await loadOlder(store);
      if (failure) store.change({ error: editErrorText(failure) });
    },
    async commitAction(action) {
      if (action === 'new-chat') return newChat();
      const request = { text: REQUESTS[action], quotes: [] };
      if (action === 'save' || action === 'retry') return sendRequest(request);
      store.saveDraft(withRequest(store.state.draft, request));
      store.focusTextField();
    },
  };
  return {
    ...actions,
    saveDraft: store.saveDraft,
    focusTextField: store.focusTextField,
    /** Shows the stored draft, which another window has changed. */
    reloadDraft: () => store.change({ draft: store.storage.readDraft(role) }),
    connectIfNeeded(isPanelOpen: boolean) {
      if (!connection.isOpen() && (isPanelOpen || tickets.hasAnyRunning())) void connection.connect();
    },
    disconnectIfLeft,
  };
}
export type RoleRuntime = ReturnType<typeof createRoleRuntime>;
