import type { ChatId } from '../types';
import { Listeners } from '../messages/listeners';
import { IDLE_STREAM_STATE, isBusyState, type SSEStreamState } from '../stream-state';

/** Where each chat's answer stands. Listeners hear every real change. */
export class StreamStates {
  readonly #states = new Map<string, SSEStreamState>();
  readonly #listeners = new Listeners<SSEStreamState>('[ChatContext] Error in SSE state listener:');

  get = (chatId: ChatId): SSEStreamState => this.#states.get(String(chatId)) ?? IDLE_STREAM_STATE;

  set(chatId: ChatId, change: Partial<SSEStreamState>): void {
    const current = this.get(chatId);
    const next = { ...current, ...change };
    const isSame = (Object.keys(next) as (keyof SSEStreamState)[]).every(
      (name) => next[name] === current[name],
    );
    if (isSame) return;
    this.#states.set(String(chatId), next);
    this.#listeners.tell(String(chatId), next);
  }

  setIdle(chatId: ChatId): void {
    this.set(chatId, IDLE_STREAM_STATE);
  }

  isBusy = (chatId: ChatId): boolean => isBusyState(this.get(chatId));

  busyChats = (): string[] => [...this.#states.keys()].filter((chatId) => this.isBusy(chatId));

  subscribe = (chatId: ChatId, listener: (state: SSEStreamState) => void): (() => void) =>
    this.#listeners.add(String(chatId), listener);
}
