import type { KnownExtension } from '@/platform/mime';

// In their own file, because the first screen needs them but not `attachments.ts`.

export const IMAGE_EXTENSIONS = ['jpg', 'jpeg', 'png', 'bmp', 'gif', 'webp', 'heif', 'heic'] as const;
export const CHAT_ATTACHMENT_EXTENSIONS = [
  ...IMAGE_EXTENSIONS,
  ...(['pdf', 'doc', 'docx', 'ppt', 'pptx', 'xls', 'xlsx', 'xlsm'] as const),
  ...(['md', 'markdown', 'html', 'htm', 'epub', 'mobi', 'rtf', 'txt'] as const),
  ...(['mp4', 'mkv', 'avi', 'mov', 'wmv', 'mp3', 'wav', 'aac'] as const),
] as const satisfies readonly KnownExtension[];
/** The `accept` attribute of the file picker. */
export const CHAT_ATTACHMENT_ACCEPT = `.${CHAT_ATTACHMENT_EXTENSIONS.join(',.')}`;
