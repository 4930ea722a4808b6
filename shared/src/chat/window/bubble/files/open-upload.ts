import { toSafeFileName } from '@/conversation/library/safe-file-name';
import { openUrlDirect } from '@/design/controls/external-link';
import { isPageInsteadOf } from '@/core/http/web-page';
import { EXTENSION_TO_MIME } from '@/design/values/attachments';
import { saveFileFromArrayBuffer } from '@/platform/files';
import { UNKNOWN_MIME_TYPE } from '@/platform/mime';

/**
 * Browsers download these types, and would use the storage name ("chat-file-1798122627180-0-hpq9rzok.xlsx").
 * Plain texts they show in the wrong encoding ("ç¬¬ä¸€è¡Œ").
 */
const DOWNLOADED_TYPES = /^(?:csv|docx?|xls[xm]?|pptx?|rtf|epub|mobi|txt|md|markdown)$/;

const fetchContent = (url: string, type: string): Promise<ArrayBuffer | null> =>
  fetch(url).then(
    (response) => (response.ok && !isPageInsteadOf(type, response) ? response.arrayBuffer() : null),
    () => null,
  );

/** Opens a file outside the client, or saves it under its name in the chat. */
export async function openUpload(url: string, name: string, extension: string): Promise<void> {
  const mimeType = EXTENSION_TO_MIME.get(extension) ?? UNKNOWN_MIME_TYPE;
  const arrayBuffer = DOWNLOADED_TYPES.test(extension) ? await fetchContent(url, mimeType) : null;
  if (!arrayBuffer) return openUrlDirect(url);
  const fullName = name.toLowerCase().endsWith(`.${extension}`) ? name : `${name}.${extension}`;
  await saveFileFromArrayBuffer({
    arrayBuffer,
    mimeType,
    filename: toSafeFileName(fullName, `file.${extension}`),
  });
}
