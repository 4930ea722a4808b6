import type { StoreApi } from 'zustand/vanilla';
import { extensionFromNameOrUri, isImageAttachment } from '@/design/values/attachments';
import { lastPrompt } from '@/conversation/last-prompt';
import { isSameReference } from '@/conversation/library/file-reference';
import { getReferencedFiles } from '@/conversation/library/file-reference-draft';
import type { ChatMessage, FileReference } from '@/conversation/types';
import { listOf, textOf } from '@/platform/text-of';
import type { ComposerAttachment } from '../../../attachments/attachment';
import type { AttachmentState } from '../../../attachments/attachment-store';
import type { ComposerStores } from '../../../composer/composer-store';
import {
  filesOf,
  isReferencedMessageFile,
  referenceDisplayName,
  type MessageFile,
} from '../files/references';
import { publicFileUrl } from '../preview/public-file-url';

/** Companies and uploads that have come back with a question. */
const broughtBack = new WeakSet<object>();
/** Library files that came back with the last one. */
let filesBack: readonly FileReference[] = [];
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
  const typed = navigation.getState().chatInput;
  const former = filesBack;
  filesBack = next;
  if (typed.trim() && !`${typed}\n`.startsWith(`${lastPrompt.text}\n`)) return getReferencedFiles();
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
  attachments.getState().giveBack(uploads, chat);
}
