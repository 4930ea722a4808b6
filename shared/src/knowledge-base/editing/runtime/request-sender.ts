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
import { SEND_AS_NEW, type AcceptedRequest, type EditRuntimeOptions } from './contract';
import { withoutSent, type RequestContent } from './drafts';
import type { RoleStates } from './role-states';

const newRequestId = (): string =>
  globalThis.crypto?.randomUUID?.() ??
  `req-${Date.now().toString(36)}-${Math.random().toString(36).slice(2, 10)}`;

/**
 * Sends the user's requests to the editing assistant. Each role (the wiki or one business document) has a conversation of
 * its own, and its journal is the client's copy of that conversation.
 */
interface RequestSender {
  /**
   * Sends a request; a refused one stays in the draft.
   * @param pagePath the page that the request is about, unless it quotes one
   */
  send(role: EditRole, content: RequestContent, pagePath?: string | null): Promise<void>;
  /** Stops the running turn, or a request that is being sent as soon as it has started. */
  stop(role: EditRole): Promise<void>;
  /** Checks after a snapshot or a new message whether a request has arrived. */
  check(role: EditRole): void;
  /** Stops tracking a request after its conversation has ended. */
  forget(role: EditRole): void;
  /** The text and quotes of a request; only the text if another window has sent it. */
  contentOf(role: EditRole, prompt: string): RequestContent;
  dispose(): void;
}

export function createRequestSender(
  states: RoleStates,
  getConnection: () => EditConnection,
  { storage, toast }: EditRuntimeOptions,
): RequestSender {
  /** The last request of each role: the text as sent, with its quotes, and the content that it was built from. */
  const lastRequests = new Map<EditRole, { prompt: string; content: RequestContent }>();
  /** Roles whose request must be stopped once it has started. Only for requests of this window. */
  const toCancel = new Set<EditRole>();
  /** Pending requests to stop a turn. A new request waits for them, because it would be stopped too. */
  const pendingStops = new Map<EditRole, Promise<unknown>>();
  const tracker = createRequestTracker(states, getConnection, storage, (role) => toCancel.delete(role));

  /**
   * Sends a request, again after a lost response. With the same id the service carries it out only once, so the id of an
   * equal unconfirmed request is reused.
   */
  async function post(role: EditRole, content: RequestContent, prompt: string, reusedId?: string) {
    const { journal } = states.roleBucket(role);
    const { sessionId } = journal;
    const unconfirmed = storage.readUnconfirmed(role);
    const isSame = unconfirmed?.text === prompt && unconfirmed.sessionId === sessionId;
    const previous = isSame && unconfirmed.requestId !== SEND_AS_NEW ? unconfirmed : null;
    const requestId = reusedId ?? previous?.requestId ?? newRequestId();
    const after = previous?.after ?? journal.lastSeq;
    const message = { text: prompt, time: Date.now(), after };
    const request: AcceptedRequest = { sent: content, sessionId, message };
    if (!isSettled(journal, request)) tracker.showPending(role, message);
    storage.writeUnconfirmed(role, { requestId, sent: content, text: prompt, sessionId, after });
    const first = await sendPrompt(role, requestId, prompt);
    const response = isResponseLost(first) ? await sendPrompt(role, requestId, prompt) : first;
    // After disposal the entry stays: a new panel shows the text as unsent until the request appears.
    if (!isOutcomeUnknown(response) && !states.isDisposed()) storage.writeUnconfirmed(role, null);
    return { requestId, request, response };
  }

  /** Sends a request and starts a new conversation if the service requires it. */
  async function deliver(
    role: EditRole,
    content: RequestContent,
    prompt: string,
  ): Promise<{ accepted: AcceptedRequest } | { failure: KbFailure }> {
    const connectionFailure = await getConnection().ensureSession(role);
    if (connectionFailure) return { failure: connectionFailure };
    const { requestId, request, response } = await post(role, content, prompt);
    if (response.success) return { accepted: request };
    if (response.reason !== 'edit_session_unbound') return { failure: response };
    const sessionFailure = await getConnection().startRoleSession(role);
    if (sessionFailure) return { failure: sessionFailure };
    const retried = await post(role, content, prompt, requestId);
    return retried.response.success ? { accepted: retried.request } : { failure: retried.response };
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
    async send(role, content, pagePath) {
      const text = typedRequest(content.text);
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
      const { text: prompt, truncated } = buildPrompt(content, pagePath);
      if (utf8Bytes(text) > MAX_INPUT_BYTES || !prompt.endsWith(text)) {
        states.change(role, { error: '内容太长，没有发送；请缩短，或分几次发送' });
        return;
      }
      if (truncated) toast('引用已截断');
      states.change(role, { sending: true, error: '' });
      lastRequests.set(role, { prompt, content });
      toCancel.delete(role);

      await pendingStops.get(role);
      const result = await deliver(role, content, prompt);
      states.change(role, { sending: false });
      if ('failure' in result) {
        toCancel.delete(role);
        tracker.showPending(role, null);
        states.showError(role, editErrorText(result.failure));
        // The request may have appeared while the client waited for the response.
        tracker.removeConfirmed(role);
        return;
      }
      const { sessionId } = states.roleBucket(role).journal;
      if (sessionId !== result.accepted.sessionId) {
        // The user has started another conversation meanwhile. The request stays in the draft unless it appears there.
        storage.writeUnconfirmed(role, {
          requestId: SEND_AS_NEW,
          sent: content,
          text: prompt,
          sessionId,
          after: 0,
        });
        tracker.removeConfirmed(role);
        return;
      }
      tracker.track(role, result.accepted);
      states.saveDraft(role, withoutSent(states.draftOf(role), content));
    },
    check(role) {
      if (states.roleBucket(role).journal.running && toCancel.delete(role)) void stop(role);
      tracker.check(role);
    },
    forget: tracker.forget,
    contentOf(role, prompt) {
      const last = lastRequests.get(role);
      return last?.prompt === prompt ? last.content : { text: parseEditUserMessage(prompt).text, quotes: [] };
    },
    dispose: tracker.dispose,
  };
}
