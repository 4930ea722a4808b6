import type { StoreApi } from 'zustand/vanilla';
import { extensionFromNameOrUri, isImageAttachment } from '@/design/values/attachments';
import { textOf } from '@/platform/text-of';
import type { ComposerAttachment } from '../../../attachments/attachment';
import type { AttachmentState } from '../../../attachments/attachment-store';
import { isReferencedMessageFile, referenceDisplayName, type MessageFile } from '../files/references';
import { publicFileUrl } from '../preview/public-file-url';

/** What came back with the question that was edited last: like its text, it gives way to the next one's. */
const broughtBack = new WeakSet<ComposerAttachment>();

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

/** Puts the uploads of a question back into the composer of its chat; the service has them already. */
export function attachAgain(
  store: StoreApi<AttachmentState>,
  files: readonly MessageFile[],
  chat: string,
): void {
  store.setState(({ attachments }) => ({
    attachments: attachments.filter((entry) => !broughtBack.has(entry)),
  }));
  const waiting = new Set(store.getState().attachments.map(({ key }) => key));
  const uploads = files
    .filter((file) => !isReferencedMessageFile(file) && textOf(file.key) && !waiting.has(textOf(file.key)))
    .map(toAttachment);
  for (const upload of uploads) broughtBack.add(upload);
  store.getState().giveBack(uploads, chat);
}
