import { editErrorText } from '../error-texts';
import { prependHistory } from '../journal/apply-frame';
import { markAnswered, markQuestionClosed } from '../journal/questions';
import type { EditRole } from '../roles';
import type { CommitAction } from '../rows/row';
import { readOlder, resyncEditSession, sendAnswer } from '../service';
import { createConnecting, type Connecting } from './connecting';
import type { EditRuntime, EditRuntimeOptions } from './contract';
import { unfinishedRequest, withRequest } from './drafts';
import { createRoleStates } from './role-states';
import { createSending } from './sending';

/** What the buttons of a saving's card ask for. */
const REQUESTS: Record<Exclude<CommitAction, 'new-chat'>, string> = {
  save: '继续保存刚才的修改',
  retry: '再试一次',
  adjust: '把长期要求缩短或合并，再试一次',
  fix: '继续修改上面的问题，改好后再保存',
};
/** The service says in one of these ways that a question is closed. */
const CLOSED = ['conflict', 'invalid_argument', 'not_found'];

export function createEditRuntime(options: EditRuntimeOptions): EditRuntime {
  const { toast } = options;
  const states = createRoleStates(options);
  const { store, roleBucket, change, changeJournal } = states;
  const sending = createSending(states, () => connecting, options);
  const connecting: Connecting = createConnecting(states, options, sending.judge);

  /** An action is meant for the role on screen, also when it has left it before the answer comes. */
  const onScreen =
    <Given extends unknown[]>(act: (role: EditRole, ...given: Given) => Promise<unknown> | void) =>
    async (...given: Given): Promise<void> => {
      const role = states.currentRole();
      if (role) await act(role, ...given);
    };

  const newChat = onScreen(async (role) => {
    const { rows, journal, sending: isOnItsWay } = roleBucket(role);
    // While it is being sent, its text still stands in the draft.
    const request = isOnItsWay ? null : unfinishedRequest(rows, journal.running);
    const failure = await connecting.startRoleSession(role);
    if (failure) change(role, { error: editErrorText(failure) });
    else {
      sending.forget(role);
      // The old conversation is gone, with the text of what it did not finish.
      if (request !== null)
        states.saveDraft(role, withRequest(roleBucket(role).draft, sending.draftOf(role, request)));
      change(role, { error: '', phase: 'ready' });
      // The button that was pressed may have gone with the old conversation.
      if (states.currentRole() === role) states.takeFocus();
    }
  });

  return {
    store,
    follow({ target, open }) {
      const { disabled } = store.getState();
      const role = target?.editable && !disabled ? target.role : null;
      store.setState({ target: role ? target : null, open: open && role !== null });
      if (role && !store.getState().roles[role]) change(role, {});
      // A stream that is open stays so while the panel is closed.
      if (connecting.connectedRole() !== role) {
        connecting.close();
        if (role && open) void connecting.connectRole(role);
      }
    },
    updateDraft: (draft) => {
      const role = states.currentRole();
      if (role) states.saveDraft(role, draft);
    },
    send: onScreen((role) => {
      // A document's conversation is about nothing else.
      const pagePath = role === 'wiki' ? store.getState().target?.pagePath : null;
      return sending.send(role, roleBucket(role).draft, pagePath);
    }),
    stop: onScreen(sending.stop),
    newChat,
    resync: onScreen(async (role) => {
      const answer = await resyncEditSession(role);
      if (!answer.success) {
        change(role, { error: editErrorText(answer) });
        toast('重新同步没有成功，可以开一个新对话');
      } else if (states.currentRole() === role) {
        await connecting.connectRole(role);
        states.takeFocus();
      }
    }),
    answer: onScreen(async (role, callId, answers) => {
      if (roleBucket(role).answering.includes(callId) || roleBucket(role).journal.questions[callId]?.resolved)
        return;
      change(role, { answering: [...roleBucket(role).answering, callId], error: '' });
      const answer = await sendAnswer(role, callId, answers);
      change(role, { answering: roleBucket(role).answering.filter((one) => one !== callId) });
      const { journal } = roleBucket(role);
      if (answer.success) changeJournal(role, markAnswered(journal, callId, answers));
      else if (answer.status !== 409 && !CLOSED.includes(answer.reason ?? ''))
        states.refuse(role, editErrorText(answer));
      else if (!journal.questions[callId]?.resolved) {
        changeJournal(role, markQuestionClosed(journal, callId));
        change(role, { error: '这个问题已经失效了' });
      }
    }),
    loadOlder: onScreen(async (role) => {
      const { journal, loadingOlder } = roleBucket(role);
      if (!journal.hasMore || loadingOlder) return;
      change(role, { loadingOlder: true });
      const answer = await readOlder(role, journal.cursor, journal.oldestSeq);
      change(role, { loadingOlder: false });
      const now = roleBucket(role).journal;
      if (!answer.success) change(role, { error: editErrorText(answer) });
      else if (now.sessionId === journal.sessionId) changeJournal(role, prependHistory(now, answer.data));
    }),
    commitAction: onScreen(async (role, action) => {
      if (action === 'new-chat') return newChat();
      const request = { text: REQUESTS[action], quotes: [] };
      if (action === 'save' || action === 'retry') return sending.send(role, request);
      states.saveDraft(role, withRequest(roleBucket(role).draft, request));
      states.takeFocus();
    }),
    dispose() {
      connecting.close();
      sending.dispose();
      states.leave();
    },
  };
}
