import { isResponseLost, isOutcomeUnknown } from '@/core/http/lost-response';
import type { KbFailure } from '../../api/result';
import { editErrorText } from '../error-texts';
import {
  buildPrompt,
  MAX_INPUT_BYTES,
  parseEditUserMessage,
  typedRequest,
  utf8Bytes,
} from '../quotes/prompt';
import type { EditRole } from '../roles';
import { cancelTurn, sendPrompt } from '../service';
import { createRequestTracker, isSettled } from './request-tracker';
import type { EditConnection } from './connection';
import type { AcceptedRequest, EditRuntimeOptions } from './contract';
import { withoutSent, type RequestContent } from './drafts';
import type { RoleStates } from './role-states';

const newRequestId = (): string =>
  globalThis.crypto?.randomUUID?.() ??
  `req-${Date.now().toString(36)}-${Math.random().toString(36).slice(2, 10)}`;

interface RequestSender {
  /**
   * Sends a request; a refused one stays in the draft.
   * @param pagePath the page that the request is about, unless it quotes one
   */
  send(role: EditRole, request: RequestContent, pagePath?: string | null): Promise<void>;
  /** Stops the running turn, or a request that is being sent as soon as it has started. */
  stop(role: EditRole): Promise<void>;
  /** Checks after a snapshot or a new message whether a request has arrived. */
  check(role: EditRole): void;
  /** Stops tracking a request after its conversation has ended. */
  forget(role: EditRole): void;
  /** The text and quotes of a request; only the text if another window has sent it. */
  contentOf(role: EditRole, request: string): RequestContent;
  dispose(): void;
}

export function createRequestSender(
  states: RoleStates,
  getConnection: () => EditConnection,
  { storage, toast }: EditRuntimeOptions,
): RequestSender {
  const latest = new Map<EditRole, { request: string; sent: RequestContent }>();
  /** Roles whose request must be stopped once it has started. Only for requests of this window. */
  const toCancel = new Set<EditRole>();
  /** Pending requests to stop a turn. A new request waits for them, because it would be stopped too. */
  const pendingStops = new Map<EditRole, Promise<unknown>>();
  const tracker = createRequestTracker(states, getConnection, storage, (role) => toCancel.delete(role));

  /** Sends a request, again after a lost response. With the same id the service carries it out only once. */
  async function post(role: EditRole, sent: RequestContent, text: string, reusedId?: string) {
    const { journal } = states.roleBucket(role);
    const { sessionId } = journal;
    const last = storage.readUnconfirmed(role);
    const previous = last?.requestId && last.text === text && last.sessionId === sessionId ? last : null;
    const requestId = reusedId ?? previous?.requestId ?? newRequestId();
    const after = previous?.after ?? journal.lastSeq;
    const request: AcceptedRequest = { sent, sessionId, message: { text, time: Date.now(), after } };
    if (!isSettled(journal, request)) tracker.showPending(role, request.message);
    storage.writeUnconfirmed(role, { requestId, sent, text, sessionId, after });
    const first = await sendPrompt(role, requestId, text);
    const response = isResponseLost(first) ? await sendPrompt(role, requestId, text) : first;
    // After disposal the entry stays: a new panel shows the text as unsent until the request appears.
    if (!isOutcomeUnknown(response) && !states.isDisposed()) storage.writeUnconfirmed(role, null);
    return { requestId, request, response };
  }

  /**
   * Sends a request and starts a new conversation if the service requires it. Resolves to the accepted request or a
   * failure.
   */
  async function deliver(
    role: EditRole,
    sent: RequestContent,
    text: string,
  ): Promise<AcceptedRequest | KbFailure> {
    const failure = await getConnection().ensureSession(role);
    if (failure) return failure;
    const { requestId, request, response } = await post(role, sent, text);
    if (response.success) return request;
    if (response.reason !== 'edit_session_unbound') return response;
    const sessionFailure = await getConnection().startRoleSession(role);
    if (sessionFailure) return sessionFailure;
    const retried = await post(role, sent, text, requestId);
    return retried.response.success ? retried.request : retried.response;
  }

  async function stop(role: EditRole): Promise<void> {
    const { journal, sending } = states.roleBucket(role);
    if (sending && !journal.running) {
      toCancel.add(role);
      return;
    }
    const cancellation = cancelTurn(role);
    pendingStops.set(role, cancellation);
    const response = await cancellation;
    if (!response.success) states.change(role, { error: editErrorText(response) });
  }

  return {
    stop,
    async send(role, sent, pagePath) {
      const text = typedRequest(sent.text);
      if (!text) {
        states.takeFocus();
        return;
      }
      const { journal, sending, phase } = states.roleBucket(role);
      if (sending) return;
      if (phase === 'loading') {
        toast('正在连接对话，请稍候再发');
        return;
      }
      if (journal.running) {
        toast('正在处理，这轮做完再发');
        return;
      }
      const prompt = buildPrompt(sent, pagePath);
      if (utf8Bytes(text) > MAX_INPUT_BYTES || !prompt.text.endsWith(text)) {
        states.change(role, { error: '内容太长，没有发送；请缩短，或分几次发送' });
        return;
      }
      if (prompt.truncated) toast('引用已截断');
      states.change(role, { sending: true, error: '' });
      latest.set(role, { request: prompt.text, sent });
      toCancel.delete(role);

      await pendingStops.get(role);
      const accepted = await deliver(role, sent, prompt.text);
      states.change(role, { sending: false });
      if ('success' in accepted) {
        toCancel.delete(role);
        tracker.showPending(role, null);
        states.showError(role, editErrorText(accepted));
        // The request may have appeared while the client waited for the response.
        tracker.removeConfirmed(role);
        return;
      }
      const { sessionId } = states.roleBucket(role).journal;
      if (sessionId !== accepted.sessionId) {
        // The user has started another conversation meanwhile. The request stays in the draft unless it appears there.
        storage.writeUnconfirmed(role, { requestId: '', sent, text: prompt.text, sessionId, after: 0 });
        tracker.removeConfirmed(role);
        return;
      }
      tracker.track(role, accepted);
      states.saveDraft(role, withoutSent(states.draftOf(role), sent));
    },
    check(role) {
      if (states.roleBucket(role).journal.running && toCancel.delete(role)) void stop(role);
      tracker.check(role);
    },
    forget: tracker.forget,
    contentOf(role, request) {
      const last = latest.get(role);
      return last?.request === request ? last.sent : { text: parseEditUserMessage(request).text, quotes: [] };
    },
    dispose: tracker.dispose,
  };
}
