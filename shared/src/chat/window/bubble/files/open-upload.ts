import { toSafeFileName } from '@/conversation/library/safe-file-name';
import { openUrlDirect } from '@/design/controls/external-link';
import { isPageInsteadOf } from '@/core/http/web-page';
import { EXTENSION_TO_MIME } from '@/design/values/attachments';
import { saveFileFromArrayBuffer } from '@/platform/files';
import { UNKNOWN_MIME_TYPE } from '@/platform/mime';

/**
 * Browsers cannot show these: they would save "chat-file-1798122627180-0-hpq9rzok.xlsx". Of plain texts they do not know how
 * they are written, and show "ç¬¬ä¸€è¡Œ" for Chinese.
 */
const ONLY_SAVED = /^(?:csv|docx?|xls[xm]?|pptx?|rtf|epub|mobi|txt|md|markdown)$/;

const fetchContent = (url: string, type: string): Promise<ArrayBuffer | null> =>
  fetch(url).then(
    (answer) => (answer.ok && !isPageInsteadOf(type, answer) ? answer.arrayBuffer() : null),
    () => null,
  );

/** Opens a file outside the client, or saves it under the name that it has in the chat. */
export async function openUpload(url: string, name: string, extension: string): Promise<void> {
  const mimeType = EXTENSION_TO_MIME.get(extension) ?? UNKNOWN_MIME_TYPE;
  const arrayBuffer = ONLY_SAVED.test(extension) ? await fetchContent(url, mimeType) : null;
  if (!arrayBuffer) return openUrlDirect(url);
  const full = name.toLowerCase().endsWith(`.${extension}`) ? name : `${name}.${extension}`;
  await saveFileFromArrayBuffer({
    arrayBuffer,
    mimeType,
    filename: toSafeFileName(full, `file.${extension}`),
  });
}
