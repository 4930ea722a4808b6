import type { StoreApi } from 'zustand/vanilla';
import { draftKey, prependText } from '@/navigation/drafts';
import type { NavigationContextValue } from '@/navigation/navigation-context';
import type { ChatConversation } from '@/navigation/types';
import type { ChatMessage, ChatMessageFile, ComposerQuote, FileReference } from '@/conversation/types';
import { composerQuoteKey } from '@/conversation/merge-composer-quotes';
import { release, toMessageFile, type ComposerAttachment } from '../attachments/attachment';
import type { AttachmentState } from '../attachments/attachment-store';
import type { ChatContextValue } from '@/conversation/chat-context';
import { listOf, textOf } from '@/platform/text-of';
import { referenceUid } from '@/conversation/library/file-reference';
import { getReferencedFiles, setReferencedFiles } from '@/conversation/library/file-reference-draft';
import type { Enclosed, Enclosures } from './enclosures';

/** All that one message takes out of the composer, kept until the service has accepted it. */
export interface Draft extends Enclosed {
  /** Where it was written. */
  chat: ChatConversation | null;
  text: string;
  attachments: ComposerAttachment[];
  /** What was being written beside a request of another screen. */
  beside?: string;
}
export interface DraftPlaces {
  chat: StoreApi<ChatContextValue>;
  navigation: StoreApi<NavigationContextValue>;
  attachments: StoreApi<AttachmentState>;
  enclosures: Enclosures;
}

const without = (quotes: readonly ComposerQuote[], others: readonly ComposerQuote[]): ComposerQuote[] => {
  const keys = new Set(others.map(composerQuoteKey));
  return quotes.filter((quote) => !keys.has(composerQuoteKey(quote)));
};

/** Whether a request of another screen stands in the composer, where it waited to be sent. */
const isInBox = (
  { chat, navigation }: Pick<DraftPlaces, 'chat' | 'navigation'>,
  text: string,
  about: readonly ComposerQuote[],
): boolean =>
  navigation.getState().chatInput.trim() === text.trim() &&
  !without(about, chat.getState().composerQuotes).length;

/** A request of another screen takes only its own companies along: the rest was put together for another question. */
export function takeRequest(
  places: DraftPlaces,
  text: string,
  about: ComposerQuote[],
  presetFiles: readonly ChatMessageFile[] = [],
): Draft {
  const { chat, navigation, attachments } = places;
  if (isInBox(places, text, about)) {
    navigation.getState().setChatInput('');
    chat.getState().setComposerQuotes((quotes) => without(quotes, about));
  }
  return {
    chat: navigation.getState().selectedConversation,
    text,
    attachments: attachments.getState().takeUploaded(presetFiles.map(({ key }) => key)),
    references: [],
    quotes: about,
    beside: navigation.getState().chatInput,
  };
}

export function takeDraft(
  { chat, navigation, attachments }: DraftPlaces,
  text: string,
  presetFiles: readonly ChatMessageFile[] | undefined,
): Draft {
  const { setChatInput, selectedConversation } = navigation.getState();
  // A prompt of another screen leaves alone what the user is writing.
  setChatInput((typed) => (typed.trim() === text.trim() ? '' : typed));
  const draft = {
    chat: selectedConversation,
    text,
    attachments: attachments.getState().takeUploaded(presetFiles?.map(({ key }) => key)),
    references: getReferencedFiles(),
    quotes: chat.getState().composerQuotes,
  };
  if (draft.references.length) setReferencedFiles([]);
  if (draft.quotes.length) chat.getState().setComposerQuotes([]);
  return draft;
}

/** Puts everything back into its own chat, in front of what has been written there since. */
export function giveBackDraft({ navigation, attachments, enclosures }: DraftPlaces, draft: Draft): void {
  const { chat: writtenIn, text } = draft;
  navigation.getState().setChatInput((typed) => prependText(text, typed), writtenIn);
  attachments.getState().restore(draft.attachments, draftKey(writtenIn));
  enclosures.giveBack(draft, draftKey(writtenIn));
}

type Question = Pick<ChatMessage, 'message' | 'files' | 'quotes'>;
const contentOf = ({ message, files, quotes }: Question): string =>
  JSON.stringify([
    textOf(message).trim(),
    listOf(files)
      .map((file) => referenceUid(file as FileReference))
      .toSorted(),
    listOf(quotes).map(composerQuoteKey).toSorted(),
  ]);
/** The same words about another file are another question. */
export const isSameQuestion = (one: Question, other: Question): boolean =>
  contentOf(one) === contentOf(other);

/**
 * A refused message also stands in its chat. Sent from the composer, it leaves its place there; gives its id, as it is the same
 * message.
 */
export function takeRefused(
  { chat }: Pick<DraftPlaces, 'chat'>,
  chatId: number,
  sent: Question,
): string | undefined {
  const { getMessagesFromMemory, setMessages } = chat.getState();
  const isIt = (message: ChatMessage) => Boolean(message.failed) && isSameQuestion(message, sent);
  const refused = getMessagesFromMemory(chatId).findLast(isIt);
  if (refused) setMessages(chatId, (messages) => messages.filter((message) => !isIt(message)));
  return refused && String(refused.id);
}

export function forgetDraft({ attachments }: Draft): void {
  for (const attachment of attachments) release(attachment);
}

/** What the message carries: uploads first, then files of the library. */
export const filesOf = ({
  attachments,
  references,
}: Pick<Draft, 'attachments' | 'references'>): NonNullable<ChatMessage['files']> => [
  ...attachments.map(toMessageFile),
  // The service knows the size of its own files.
  ...references.map(({ size_bytes: _, ...reference }) => reference),
];
