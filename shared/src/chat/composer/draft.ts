import type { StoreApi } from 'zustand/vanilla';
import { draftKey, prependText } from '@/navigation/drafts';
import type { NavigationContextValue } from '@/navigation/navigation-context';
import type { ChatConversation } from '@/navigation/types';
import type { ChatMessage, ChatMessageFile, ComposerQuote, FileReference } from '@/conversation/types';
import { composerQuoteKey } from '@/conversation/merge-composer-quotes';
import { releaseLocalCopy, toMessageFile } from '../attachments/attachment';
import type { AttachmentState } from '../attachments/attachment-store';
import type { ChatContextValue } from '@/conversation/chat-context';
import { listOrEmpty, textOrEmpty } from '@/platform/read-value';
import { referenceUid } from '@/conversation/library/file-reference';
import { getReferencedFiles, setReferencedFiles } from '@/conversation/library/file-reference-draft';
import { NO_LINKED_ITEMS, type Draft, type LinkedItemsByChat } from './linked-items';

export interface DraftStores {
  chat: StoreApi<ChatContextValue>;
  navigation: StoreApi<NavigationContextValue>;
  attachments: StoreApi<AttachmentState>;
  linkedItems: LinkedItemsByChat;
}

const excludeQuotes = (
  quotes: readonly ComposerQuote[],
  others: readonly ComposerQuote[],
): ComposerQuote[] => {
  const keys = new Set(others.map(composerQuoteKey));
  return quotes.filter((quote) => !keys.has(composerQuoteKey(quote)));
};

/** Returns true if another screen's request was put into the box because it could not be sent at once. */
const isInComposer = (
  { chat, navigation }: Pick<DraftStores, 'chat' | 'navigation'>,
  text: string,
  promptQuotes: readonly ComposerQuote[],
): boolean =>
  navigation.getState().chatInput.trim() === text.trim() &&
  !excludeQuotes(promptQuotes, chat.getState().composerQuotes).length;

/**
 * Creates the draft of another screen's request with only its own companies; other attachments stay in the
 * composer.
 */
export function takeRequest(
  stores: DraftStores,
  text: string,
  promptQuotes: ComposerQuote[],
  presetFiles: readonly ChatMessageFile[] = [],
): Draft {
  const { chat, navigation, attachments } = stores;
  if (isInComposer(stores, text, promptQuotes)) {
    navigation.getState().setChatInput('');
    chat.getState().setComposerQuotes((quotes) => excludeQuotes(quotes, promptQuotes));
  }
  return {
    chat: navigation.getState().selectedConversation,
    text,
    attachments: attachments.getState().takeUploaded(presetFiles.map(({ key }) => key)),
    references: [],
    quotes: promptQuotes,
    otherText: navigation.getState().chatInput,
  };
}

/** Takes the text and everything attached to it from the composer. */
export function takeDraft({ chat, navigation, attachments }: DraftStores, text: string): Draft {
  const { setChatInput, selectedConversation } = navigation.getState();
  setChatInput('');
  const draft = {
    chat: selectedConversation,
    text,
    attachments: attachments.getState().takeUploaded(),
    references: getReferencedFiles(),
    quotes: chat.getState().composerQuotes,
  };
  if (draft.references.length) setReferencedFiles([]);
  if (draft.quotes.length) chat.getState().setComposerQuotes([]);
  return draft;
}

/** Restores a draft in its own chat, in front of newer text. */
export function restoreDraft({ navigation, attachments, linkedItems }: DraftStores, draft: Draft): void {
  const { chat: draftChat, text } = draft;
  navigation.getState().setChatInput((typed) => prependText(text, typed), draftChat);
  attachments.getState().change(draftKey(draftChat), (added) => [...draft.attachments, ...added]);
  linkedItems.restore(draft, draftKey(draftChat));
}

/** Moves text, files and companies from the composer of one chat to that of another. */
export function moveDraft(
  stores: DraftStores,
  from: ChatConversation | null,
  to: ChatConversation | null,
): void {
  const { navigation, attachments, linkedItems } = stores;
  const key = draftKey(from);
  const { of, change } = attachments.getState();
  const { drafts, setChatInput } = navigation.getState();
  const items = linkedItems.all().get(key) ?? NO_LINKED_ITEMS;
  const moved = { ...items, chat: to, text: drafts[key] ?? '', attachments: of(key) };
  setChatInput('', from);
  change(key, () => []);
  linkedItems.update(key, () => NO_LINKED_ITEMS);
  restoreDraft(stores, moved);
}

type Question = Pick<ChatMessage, 'message' | 'files' | 'quotes'>;
const contentOf = ({ message, files, quotes }: Question): string =>
  JSON.stringify([
    textOrEmpty(message).trim(),
    listOrEmpty(files)
      .map((file) => referenceUid(file as FileReference))
      .toSorted(),
    listOrEmpty(quotes).map(composerQuoteKey).toSorted(),
  ]);
/** Compares text, files and companies. */
export const hasSameInput = (one: Question, other: Question): boolean => contentOf(one) === contentOf(other);

/**
 * Removes the failed copy of a message that is sent again from the composer. Returns it, because the new message
 * reuses its id.
 */
export function removeFailedCopy(
  { chat }: Pick<DraftStores, 'chat'>,
  chatId: number,
  sent: Question,
): ChatMessage | undefined {
  const { getMessagesFromMemory, setMessages } = chat.getState();
  const isCopy = (message: ChatMessage) => Boolean(message.failed) && hasSameInput(message, sent);
  const failedCopy = getMessagesFromMemory(chatId).findLast(isCopy);
  if (failedCopy) setMessages(chatId, (messages) => messages.filter((message) => !isCopy(message)));
  return failedCopy;
}

export function releaseDraft({ attachments }: Draft): void {
  for (const attachment of attachments) releaseLocalCopy(attachment);
}

/** Returns the files of a message: uploads first, then library files. */
export const getDraftFiles = ({
  attachments,
  references,
}: Pick<Draft, 'attachments' | 'references'>): NonNullable<ChatMessage['files']> => [
  ...attachments.map(toMessageFile),
  // The service knows the size of its own files.
  ...references.map(({ size_bytes: _, ...reference }) => reference),
];
