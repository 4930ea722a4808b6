import type { StoreApi } from 'zustand/vanilla';
import { extensionFromNameOrUri, isImageAttachment } from '@/design/values/attachments';
import { getLastPrompt } from '@/conversation/last-prompt';
import { isSameReference } from '@/conversation/library/file-reference';
import { getReferencedFiles } from '@/conversation/library/file-reference-draft';
import type { ChatMessage, FileReference } from '@/conversation/types';
import { draftKey } from '@/navigation/drafts';
import { listOf, textOf } from '@/platform/text-of';
import type { ComposerAttachment } from '../../../attachments/attachment';
import type { AttachmentState } from '../../../attachments/attachment-store';
import { composerOf, type ComposerStores } from '../../../composer/composer-store';
import { mergeReferences } from '../../../composer/linked-items';
import {
  filesOf,
  isReferencedMessageFile,
  referencedFilesToComposerPayloads,
  referenceDisplayName,
  type MessageFile,
} from '../files/references';
import { publicFileUrl } from '../preview/public-file-url';
import { chatIdOf, isSameId, type ActionScope } from './message-actions';

/** Companies and uploads that have come back with a question. */
const broughtBack = new WeakSet<object>();
/** Library files that came back with the last question, by chat. */
const filesBack = new Map<string, readonly FileReference[]>();
const isOwn = (entry: object): boolean => !broughtBack.has(entry);

function toAttachment(file: MessageFile): ComposerAttachment {
  const key = textOf(file.key);
  const mime_type = textOf(file.mime_type);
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

/** What a question needs of the composer beside its text. */
type Box = Pick<ComposerStores, 'chat' | 'navigation'> & { attachments: StoreApi<AttachmentState> };

/**
 * Like its text, what came back with the last question gives way to the next one and its library files, unless the user
 * has written on. Gives the library files that stay.
 */
export function dropFormerQuestion(
  { chat, navigation, attachments }: Box,
  next: readonly FileReference[],
): FileReference[] {
  const { chatInput: typed, selectedConversation } = navigation.getState();
  const key = draftKey(selectedConversation);
  const former = filesBack.get(key) ?? [];
  filesBack.set(key, next);
  if (typed.trim() && !`${typed}\n`.startsWith(`${getLastPrompt(selectedConversation).text}\n`))
    return getReferencedFiles();
  chat.getState().setComposerQuotes((quotes) => quotes.filter(isOwn));
  attachments.setState((state) => ({ attachments: state.attachments.filter(isOwn) }));
  return getReferencedFiles().filter((file) => !former.some((other) => isSameReference(other, file)));
}

/** Puts the uploads of a question back into the composer of its chat; the service has them already. */
export function attachAgain(
  { attachments }: Box,
  { files, quotes }: Pick<ChatMessage, 'files' | 'quotes'>,
  chat: string,
): void {
  for (const quote of listOf(quotes)) broughtBack.add(quote);
  const waiting = new Set(attachments.getState().attachments.map(({ key }) => key));
  const uploads = filesOf(files)
    .filter((file) => !isReferencedMessageFile(file) && textOf(file.key) && !waiting.has(textOf(file.key)))
    .map(toAttachment);
  for (const upload of uploads) broughtBack.add(upload);
  attachments.getState().restore(uploads, chat);
}

/** The question itself, or the one that led to this answer. */
function findQuestion(scope: ActionScope): ChatMessage | undefined {
  const { message, chat } = scope;
  if (message.type === 'USER') return message;
  const messages = chat.getMessagesFromMemory(chatIdOf(scope));
  const at = messages.findIndex(({ id }) => isSameId(id, message.id));
  return messages.slice(0, Math.max(at, 0)).findLast((earlier) => earlier.type === 'USER' && earlier.message);
}

/** Puts the question back into the composer with all that went along; nothing is sent. */
export function reEditQuestion(scope: ActionScope, composers: ComposerStores | null): void {
  const question = findQuestion(scope);
  if (!question?.message || !composers) return;
  const chatId = question.chat_id ?? scope.view.chatId;
  const box = { ...composers, attachments: composerOf(composers).attachments };
  const named = referencedFilesToComposerPayloads(filesOf(question.files));
  scope.chat.enqueueComposerIntent({
    quotes: [...listOf(question.quotes)],
    targetConversationId: chatId,
    forceNewChat: false,
    presetChatInput: question.message,
    presetFileReferences: mergeReferences(named, dropFormerQuestion(box, named)),
  });
  attachAgain(box, question, String(chatId));
}
