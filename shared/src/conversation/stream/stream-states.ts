import type { ChatId } from '../types';
import { Listeners } from '../messages/listeners';
import { IDLE_STREAM_STATE, isBusyState, type SSEStreamState } from '../stream-state';

/** The stream state of each chat. Listeners are called for actual changes only. */
export class StreamStates {
  readonly #sseStateMap = new Map<string, SSEStreamState>();
  readonly #listeners = new Listeners<SSEStreamState>('[ChatContext] Error in SSE state listener:');

  getSSEState = (chatId: ChatId): SSEStreamState =>
    this.#sseStateMap.get(String(chatId)) ?? IDLE_STREAM_STATE;

  setSSEState(chatId: ChatId, change: Partial<SSEStreamState>): void {
    const current = this.getSSEState(chatId);
    const next = { ...current, ...change };
    const isSame = (Object.keys(next) as (keyof SSEStreamState)[]).every(
      (name) => next[name] === current[name],
    );
    if (isSame) return;
    this.#sseStateMap.set(String(chatId), next);
    this.#listeners.notify(String(chatId), next);
  }

  setIdle(chatId: ChatId): void {
    this.setSSEState(chatId, IDLE_STREAM_STATE);
  }

  isBusy = (chatId: ChatId): boolean => isBusyState(this.getSSEState(chatId));

  busyChats = (): string[] => [...this.#sseStateMap.keys()].filter((chatId) => this.isBusy(chatId));

  subscribe = (chatId: ChatId, listener: (state: SSEStreamState) => void): (() => void) =>
    this.#listeners.add(String(chatId), listener);
}
