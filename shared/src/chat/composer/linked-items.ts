import type { StoreApi } from 'zustand/vanilla';
import type { ChatContextValue } from '@/conversation/chat-context';
import { mergeComposerQuotes } from '@/conversation/merge-composer-quotes';
import type { ChatConversation } from '@/navigation/types';
import type { ComposerAttachment } from '../attachments/attachment';
import type { ComposerQuote, FileReference } from '@/conversation/types';
import { isSameReference } from '@/conversation/library/file-reference';
import {
  getReferencedFiles,
  setReferencedFiles,
  takeTransferredFiles,
} from '@/conversation/library/file-reference-draft';

/** Companies and library files that are sent with a text. */
export interface LinkedItems {
  quotes: ComposerQuote[];
  references: FileReference[];
}
/** Everything that a message takes from the composer; kept until the service accepts the message. */
export interface Draft extends LinkedItems {
  /** The chat in which it was written. */
  chat: ChatConversation | null;
  text: string;
  attachments: ComposerAttachment[];
  /** Set for another screen's request: the text that was in the box and stays there. */
  otherText?: string;
}
export const NO_LINKED_ITEMS: LinkedItems = { quotes: [], references: [] };

export const mergeReferences = (
  first: readonly FileReference[],
  then: readonly FileReference[],
): FileReference[] => [
  ...first,
  ...then.filter((file) => !first.some((other) => isSameReference(other, file))),
];
export const mergeLinkedItems = (first: LinkedItems, then: LinkedItems): LinkedItems => ({
  quotes: mergeComposerQuotes(first.quotes, then.quotes),
  references: mergeReferences(first.references, then.references),
});

/** The companies and library files in the composer of each chat. `chatKey` is the chat's `draftKey`. */
export interface LinkedItemsByChat {
  /** Shows the items of the open chat, with files that another screen has transferred to it. */
  openChat(chatKey: string): void;
  update(chatKey: string, change: (items: LinkedItems) => LinkedItems): void;
  /** Restores items in front of those added since. */
  restore(items: LinkedItems, chatKey: string): void;
  /** Items of all chats. */
  all(): ReadonlyMap<string, LinkedItems>;
  /** The draft of a first message while its chat is being created; persisted, so that a restart restores it. */
  pendingDraft: Draft | null;
}

/**
 * Stores the items of each chat. Those of the open chat are in the shared stores, where the rest of the
 * client reads them.
 */
export function createLinkedItems(
  chatStore: StoreApi<ChatContextValue>,
  openChatKey: string,
): LinkedItemsByChat {
  /** The items of the other chats. */
  const itemsByChat = new Map<string, LinkedItems>();
  let currentChat = openChatKey;
  const read = (): LinkedItems => ({
    quotes: chatStore.getState().composerQuotes,
    references: getReferencedFiles(),
  });
  function write({ quotes, references }: LinkedItems): void {
    const current = read();
    if (quotes.length || current.quotes.length) chatStore.getState().setComposerQuotes(quotes);
    if (references.length || current.references.length) setReferencedFiles(references);
  }
  function update(chatKey: string, next: (items: LinkedItems) => LinkedItems): void {
    if (chatKey === currentChat) write(next(read()));
    else itemsByChat.set(chatKey, next(itemsByChat.get(chatKey) ?? NO_LINKED_ITEMS));
  }
  const restore = (items: LinkedItems, chatKey: string) =>
    update(chatKey, (chosen) => mergeLinkedItems(items, chosen));
  return {
    openChat(chatKey) {
      // Until they are taken, they are in place of the visible chat's own files.
      const references = takeTransferredFiles(chatKey);
      if (chatKey !== currentChat) {
        itemsByChat.set(currentChat, read());
        currentChat = chatKey;
        write(itemsByChat.get(chatKey) ?? NO_LINKED_ITEMS);
        itemsByChat.delete(chatKey);
      }
      if (references.length) restore({ quotes: [], references }, chatKey);
    },
    update,
    restore,
    all: () => new Map(itemsByChat).set(currentChat, read()),
    pendingDraft: null,
  };
}
