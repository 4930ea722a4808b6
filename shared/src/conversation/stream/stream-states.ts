import type { ChatId, MessageId } from '../types';
import { Listeners } from '../messages/listeners';
import { IDLE_STREAM_STATE, isBusyState, stateIn, type Phase, type SSEStreamState } from '../stream-state';

/** The state of each chat's answer, derived from its phase. Listeners are called for actual changes only. */
export class StreamStates {
  readonly #sseStateMap = new Map<string, SSEStreamState>();
  readonly #listeners = new Listeners<SSEStreamState>('[ChatContext] Error in SSE state listener:');

  getSSEState = (chatId: ChatId): SSEStreamState =>
    this.#sseStateMap.get(String(chatId)) ?? IDLE_STREAM_STATE;

  /** Enters a phase; the answer's id stays unless another one is given. */
  setSSEState(chatId: ChatId, phase: Phase, mid?: MessageId | null): void {
    const current = this.getSSEState(chatId);
    const currentMid = mid === undefined ? current.currentMid : mid;
    if (phase === current.phase && currentMid === current.currentMid) return;
    const next = stateIn(phase, currentMid);
    this.#sseStateMap.set(String(chatId), next);
    this.#listeners.notify(String(chatId), next);
  }

  setIdle(chatId: ChatId): void {
    this.setSSEState(chatId, 'idle', null);
  }

  isBusy = (chatId: ChatId): boolean => isBusyState(this.getSSEState(chatId));
  /** The attempts ended without knowing whether the service has received or answered the message. */
  isOutcomeUnknown = (chatId: ChatId): boolean => this.getSSEState(chatId).phase === 'failed';

  busyChats = (): string[] => [...this.#sseStateMap.keys()].filter((chatId) => this.isBusy(chatId));

  subscribe = (chatId: ChatId, listener: (state: SSEStreamState) => void): (() => void) =>
    this.#listeners.add(String(chatId), listener);
}
