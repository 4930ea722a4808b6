import type { KnownExtension } from '@/platform/mime';

// In their own file, because the first screen needs them but not `attachments.ts`.

const extensions = <const List extends readonly KnownExtension[]>(list: List): List => list;
export const IMAGE_EXTENSIONS = extensions(['jpg', 'jpeg', 'png', 'bmp', 'gif', 'webp', 'heif', 'heic']);
export const DOCUMENT_EXTENSIONS = extensions([
  ...(['pdf', 'doc', 'docx', 'ppt', 'pptx', 'xls', 'xlsx', 'xlsm'] as const),
  ...(['md', 'markdown', 'html', 'htm', 'epub', 'mobi', 'rtf', 'txt'] as const),
]);
export const AUDIO_VIDEO_EXTENSIONS = extensions(['mp4', 'mkv', 'avi', 'mov', 'wmv', 'mp3', 'wav', 'aac']);
export const CHAT_ATTACHMENT_EXTENSIONS = [
  ...IMAGE_EXTENSIONS,
  ...DOCUMENT_EXTENSIONS,
  ...AUDIO_VIDEO_EXTENSIONS,
] as const;
/** The `accept` attribute of the file picker. */
export const CHAT_ATTACHMENT_ACCEPT = CHAT_ATTACHMENT_EXTENSIONS.map((extension) => `.${extension}`).join(
  ',',
);
