import { extensionFromNameOrUri, isImageAttachment } from '@/design/values/attachments';
import { getLastPrompt, setLastPrompt } from '@/conversation/last-prompt';
import { isSameReference } from '@/conversation/library/file-reference';
import { getReferencedFiles, setReferencedFiles } from '@/conversation/library/file-reference-draft';
import { composerQuoteKey } from '@/conversation/merge-composer-quotes';
import { sameId } from '@/conversation/messages/chat-id';
import type { ChatMessage, FileReference } from '@/conversation/types';
import { draftKey } from '@/navigation/drafts';
import { listOrEmpty, textOrEmpty } from '@/platform/read-value';
import type { ComposerAttachment } from '../../../attachments/attachment';
import { composerOf, type ComposerStore, type ComposerStores } from '../../../composer/composer-store';
import { mergeReferences } from '../../../composer/linked-items';
import {
  readMessageFiles,
  isReferencedMessageFile,
  referencedFilesToComposerPayloads,
  referenceDisplayName,
  type MessageFile,
} from '../files/references';
import { publicFileUrl } from '../preview/public-file-url';
import { chatIdOf, type ActionScope } from './message-actions';

/** Companies and uploads that were restored with a question. */
const restoredItems = new WeakSet<object>();
/** Library files restored with the last question of each chat; compared by content, because storing them copies them. */
const restoredFiles = new Map<string, readonly FileReference[]>();
const isAddedByUser = (entry: object): boolean => !restoredItems.has(entry);

function toAttachment(file: MessageFile): ComposerAttachment {
  const key = textOrEmpty(file.key);
  const mime_type = textOrEmpty(file.mime_type);
  const displayName = referenceDisplayName(file);
  return {
    localUri: key,
    uri: publicFileUrl(key),
    mime_type,
    key,
    file: new Blob(),
    uploadStatus: 'success',
    progress: 100,
    displayName,
    fileSize: file.size_bytes ?? null,
    kind: isImageAttachment(mime_type, extensionFromNameOrUri(displayName)) ? 'image' : 'file',
  };
}

/** The stores that hold a question's companies and uploads. */
type ComposerParts = Pick<ComposerStore, 'chat' | 'navigation' | 'attachments'>;

/** Lines that the user has added below a question do not count as a change. */
const startsWithQuestion = (typed: string, question: string): boolean =>
  `${typed}\n`.startsWith(`${question}\n`);

/** After a reload, finds the question that was being edited by its text, with its companies and files. */
function recallQuestion({ chat, navigation, attachments }: ComposerParts): void {
  const { chatInput: typed, selectedConversation } = navigation.getState();
  if (!selectedConversation || !typed.trim() || getLastPrompt(selectedConversation).text) return;
  const { getMessagesFromMemory, composerQuotes } = chat.getState();
  const [question] = getMessagesFromMemory(selectedConversation.id)
    .filter(({ type, failed, message }) => type === 'USER' && !failed && startsWithQuestion(typed, message))
    .toSorted((one, other) => other.message.length - one.message.length);
  if (!question) return;
  setLastPrompt(selectedConversation, { text: question.message, isQuestion: true });
  const files = readMessageFiles(question.files);
  restoredFiles.set(draftKey(selectedConversation), referencedFilesToComposerPayloads(files));
  const companies = new Set(listOrEmpty(question.quotes).map(composerQuoteKey));
  const uploads = new Set(files.map(({ key }) => key));
  for (const quote of composerQuotes) if (companies.has(composerQuoteKey(quote))) restoredItems.add(quote);
  for (const upload of attachments.getState().attachments)
    if (uploads.has(upload.key)) restoredItems.add(upload);
}

/**
 * Removes the companies, uploads and library files that were restored with the previous question, unless the user has
 * changed its text.
 */
export function removePreviousQuestion(composer: ComposerParts): void {
  recallQuestion(composer);
  const { chat, navigation, attachments } = composer;
  const { chatInput: typed, selectedConversation } = navigation.getState();
  const isUnchanged = startsWithQuestion(typed, getLastPrompt(selectedConversation).text);
  if (typed.trim() && !isUnchanged) return;
  chat.getState().setComposerQuotes((quotes) => quotes.filter(isAddedByUser));
  attachments.setState((state) => ({ attachments: state.attachments.filter(isAddedByUser) }));
  const previousFiles = restoredFiles.get(draftKey(selectedConversation)) ?? [];
  setReferencedFiles(
    getReferencedFiles().filter((file) => !previousFiles.some((other) => isSameReference(other, file))),
  );
}

/**
 * Adds the uploads of a question to the composer of its chat again; they need no new upload. Companies and library files,
 * which the request to the composer adds, are only recorded for `removePreviousQuestion`.
 */
export function restoreUploads(
  { attachments }: ComposerParts,
  { files, quotes }: Pick<ChatMessage, 'files' | 'quotes'>,
  chatKey: string,
): void {
  const messageFiles = readMessageFiles(files);
  restoredFiles.set(chatKey, referencedFilesToComposerPayloads(messageFiles));
  for (const quote of listOrEmpty(quotes)) restoredItems.add(quote);
  const attachedKeys = new Set(attachments.getState().attachments.map(({ key }) => key));
  const uploads = messageFiles
    .filter((file) => !isReferencedMessageFile(file))
    .map(toAttachment)
    .filter(({ key }) => key && !attachedKeys.has(key));
  for (const upload of uploads) restoredItems.add(upload);
  attachments.getState().change(chatKey, (attached) => [...uploads, ...attached]);
}

/** Returns the message itself if it is a question, otherwise the question of this answer. */
function findQuestion(scope: ActionScope): ChatMessage | undefined {
  const { message, chat } = scope;
  if (message.type === 'USER') return message;
  const messages = chat.getMessagesFromMemory(chatIdOf(scope));
  const index = messages.findIndex(({ id }) => sameId(id, message.id));
  return messages
    .slice(0, Math.max(index, 0))
    .findLast((earlier) => earlier.type === 'USER' && earlier.message);
}

/** Restores a question in the composer with its files and companies, without sending it. */
export function reEditQuestion(scope: ActionScope, stores: ComposerStores | null): void {
  const question = findQuestion(scope);
  if (!question?.message || !stores) return;
  const chatId = question.chat_id ?? scope.view.chatId;
  const composer = composerOf(stores);
  removePreviousQuestion(composer);
  const references = referencedFilesToComposerPayloads(readMessageFiles(question.files));
  scope.chat.enqueueComposerIntent({
    quotes: [...listOrEmpty(question.quotes)],
    targetConversationId: chatId,
    forceNewChat: false,
    presetChatInput: question.message,
    presetFileReferences: mergeReferences(references, getReferencedFiles()),
  });
  restoreUploads(composer, question, String(chatId));
}
