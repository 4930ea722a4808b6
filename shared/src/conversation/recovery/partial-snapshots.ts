import type { ChatId } from '../types';
import type { PartialSnapshot } from './stream-status';

/** The latest snapshot of each chat's running answer. */
export class PartialSnapshotMemory {
  readonly #rememberedByChat = new Map<string, PartialSnapshot>();

  rememberPartialSnapshot(chatId: ChatId, snapshot: PartialSnapshot): void {
    this.#rememberedByChat.set(String(chatId), snapshot);
  }
  peekRememberedPartialSnapshot = (chatId: ChatId): PartialSnapshot | undefined =>
    this.#rememberedByChat.get(String(chatId));
  forgetPartialSnapshot(chatId: ChatId): void {
    this.#rememberedByChat.delete(String(chatId));
  }

  clear(): void {
    this.#rememberedByChat.clear();
  }
}
