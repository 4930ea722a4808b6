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
import { createArrivals, isSettled } from './arrivals';
import type { Connecting } from './connecting';
import type { AcceptedRequest, EditRuntimeOptions } from './contract';
import { withoutSent, type Sent } from './drafts';
import type { RoleStates } from './role-states';

const newRequestId = (): string =>
  globalThis.crypto?.randomUUID?.() ??
  `req-${Date.now().toString(36)}-${Math.random().toString(36).slice(2, 10)}`;

export interface Sending {
  /** What could not be sent stays where it is. `pagePath`: the page it is about, unless it quotes one. */
  send(role: EditRole, request: Sent, pagePath?: string | null): Promise<void>;
  /** Ends the running turn, or the request on its way as soon as it has begun. */
  stop(role: EditRole): Promise<void>;
  /** The conversation has been told anew, or goes on: now it shows whether a request has arrived. */
  judge(role: EditRole): void;
  /** What was sent belongs to a conversation that is over. */
  forget(role: EditRole): void;
  /** What a request was made of; of one that was sent elsewhere its words. */
  draftOf(role: EditRole, request: string): Sent;
  dispose(): void;
}

export function createSending(
  states: RoleStates,
  connecting: () => Connecting,
  { keep, toast }: EditRuntimeOptions,
): Sending {
  const latest = new Map<EditRole, { request: string; sent: Sent }>();
  /** To be stopped as soon as they have begun: only what this window sends, never another one's turn. */
  const calledOff = new Set<EditRole>();
  /** Wishes to stop that are on their way: a request that overtook one would be ended by it. */
  const stops = new Map<EditRole, Promise<unknown>>();
  const arrivals = createArrivals(states, connecting, keep, (role) => calledOff.delete(role));

  /** Under the same id it is carried out once, however often it is sent. */
  async function post(role: EditRole, sent: Sent, text: string, knownId?: string) {
    const { journal } = states.roleBucket(role);
    const { sessionId } = journal;
    const last = keep.readUnheard(role);
    const before = last?.requestId && last.text === text && last.sessionId === sessionId ? last : null;
    const requestId = knownId ?? before?.requestId ?? newRequestId();
    const after = before?.after ?? journal.lastSeq;
    const request: AcceptedRequest = { sent, sessionId, message: { text, time: Date.now(), after } };
    if (!isSettled(journal, request)) arrivals.showWaiting(role, request.message);
    keep.writeUnheard(role, { requestId, sent, text, sessionId, after });
    const first = await sendPrompt(role, requestId, text);
    const answer = isResponseLost(first) ? await sendPrompt(role, requestId, text) : first;
    // The panel that has followed this one shows the words as unsent until it sees them arrive.
    if (!isOutcomeUnknown(answer) && !states.hasLeft()) keep.writeUnheard(role, null);
    return { requestId, request, answer };
  }

  /** Gives the request as the service has taken it, or why it has not. */
  async function handOver(role: EditRole, sent: Sent, text: string): Promise<AcceptedRequest | KbFailure> {
    const failure = await connecting().begin(role);
    if (failure) return failure;
    const { requestId, request, answer } = await post(role, sent, text);
    if (answer.success) return request;
    if (answer.reason !== 'edit_session_unbound') return answer;
    const refusal = await connecting().startRoleSession(role);
    if (refusal) return refusal;
    const again = await post(role, sent, text, requestId);
    return again.answer.success ? again.request : again.answer;
  }

  async function stop(role: EditRole): Promise<void> {
    const { journal, sending } = states.roleBucket(role);
    if (sending && !journal.running) {
      calledOff.add(role);
      return;
    }
    const asked = cancelTurn(role);
    stops.set(role, asked);
    const answer = await asked;
    if (!answer.success) states.change(role, { error: editErrorText(answer) });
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
      calledOff.delete(role);

      await stops.get(role);
      const taken = await handOver(role, sent, prompt.text);
      states.change(role, { sending: false });
      if ('success' in taken) {
        calledOff.delete(role);
        arrivals.showWaiting(role, null);
        states.refuse(role, editErrorText(taken));
        // It may have shown up while its answer was still being waited for.
        arrivals.dropArrived(role);
        return;
      }
      const { sessionId } = states.roleBucket(role).journal;
      if (sessionId !== taken.sessionId) {
        // The user began another conversation meanwhile. The draft keeps the request unless it arrived there.
        keep.writeUnheard(role, { requestId: '', sent, text: prompt.text, sessionId, after: 0 });
        arrivals.dropArrived(role);
        return;
      }
      arrivals.watch(role, taken);
      states.saveDraft(role, withoutSent(states.draftOf(role), sent));
    },
    judge(role) {
      if (states.roleBucket(role).journal.running && calledOff.delete(role)) void stop(role);
      arrivals.judge(role);
    },
    forget: arrivals.forget,
    draftOf(role, request) {
      const last = latest.get(role);
      return last?.request === request ? last.sent : { text: parseEditUserMessage(request).text, quotes: [] };
    },
    dispose: arrivals.dispose,
  };
}
