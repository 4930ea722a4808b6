import type { StoreApi } from 'zustand/vanilla';
import type { ChatContextValue } from '@/conversation/chat-context';
import { mergeComposerQuotes } from '@/conversation/merge-composer-quotes';
import type { ComposerQuote, FileReference } from '@/conversation/types';
import { isSameReference } from '@/conversation/library/file-reference';
import {
  getReferencedFiles,
  setReferencedFiles,
  takeTransferredFiles,
} from '@/conversation/library/file-reference-draft';
import type { Draft } from './draft';

/** Companies and library files that go along with a text. */
export interface Enclosed {
  quotes: ComposerQuote[];
  references: FileReference[];
}
export const NOTHING_ENCLOSED: Enclosed = { quotes: [], references: [] };

export const mergeReferences = (
  first: readonly FileReference[],
  then: readonly FileReference[],
): FileReference[] => [
  ...first,
  ...then.filter((file) => !first.some((other) => isSameReference(other, file))),
];
export const merge = (first: Enclosed, then: Enclosed): Enclosed => ({
  quotes: mergeComposerQuotes(first.quotes, then.quotes),
  references: mergeReferences(first.references, then.references),
});

export interface Enclosures {
  /** Another chat comes into view, with what waits there. */
  show(chat: string): void;
  /** What is in view goes on in a chat that has just been made. */
  moveTo(chat: string): void;
  change(chat: string, change: (enclosed: Enclosed) => Enclosed): void;
  /** In front of what has been chosen there since. */
  giveBack(enclosed: Enclosed, chat: string): void;
  /** Everything that waits, by chat. */
  all(): ReadonlyMap<string, Enclosed>;
  /** A first message whose chat is being made: until then a restart brings it back. */
  sent: Draft | null;
}

/** Keeps for each chat what belongs to its text; the chat in view has its own where everybody looks for it. */
export function createEnclosures(chatStore: StoreApi<ChatContextValue>, first: string): Enclosures {
  const waiting = new Map<string, Enclosed>();
  let shown = first;
  const read = (): Enclosed => ({
    quotes: chatStore.getState().composerQuotes,
    references: getReferencedFiles(),
  });
  function write({ quotes, references }: Enclosed): void {
    const now = read();
    if (quotes.length || now.quotes.length) chatStore.getState().setComposerQuotes(quotes);
    if (references.length || now.references.length) setReferencedFiles(references);
  }
  function change(chat: string, next: (enclosed: Enclosed) => Enclosed): void {
    if (chat === shown) write(next(read()));
    else waiting.set(chat, next(waiting.get(chat) ?? NOTHING_ENCLOSED));
  }
  return {
    show(chat) {
      if (chat === shown) return;
      // Files that another screen has left for this chat arrive with it.
      const references = takeTransferredFiles(chat);
      waiting.set(shown, read());
      shown = chat;
      write(merge(waiting.get(chat) ?? NOTHING_ENCLOSED, { quotes: [], references }));
      waiting.delete(chat);
    },
    moveTo(chat) {
      shown = chat;
    },
    change,
    giveBack: (enclosed, chat) => change(chat, (chosen) => merge(enclosed, chosen)),
    all: () => new Map(waiting).set(shown, read()),
    sent: null,
  };
}
