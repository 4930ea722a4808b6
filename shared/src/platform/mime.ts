/** MIME types by lower-case extension. */
export const EXTENSION_MIME_MAP = {
  jpg: 'image/jpeg',
  jpeg: 'image/jpeg',
  png: 'image/png',
  bmp: 'image/bmp',
  gif: 'image/gif',
  webp: 'image/webp',
  heif: 'image/heif',
  heic: 'image/heic',
  pdf: 'application/pdf',
  doc: 'application/msword',
  docx: 'application/vnd.openxmlformats-officedocument.wordprocessingml.document',
  ppt: 'application/vnd.ms-powerpoint',
  pptx: 'application/vnd.openxmlformats-officedocument.presentationml.presentation',
  xls: 'application/vnd.ms-excel',
  xlsx: 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet',
  xlsm: 'application/vnd.ms-excel.sheet.macroenabled.12',
  csv: 'text/csv',
  tsv: 'text/tab-separated-values',
  md: 'text/markdown',
  markdown: 'text/markdown',
  html: 'text/html',
  htm: 'text/html',
  epub: 'application/epub+zip',
  mobi: 'application/x-mobipocket-ebook',
  rtf: 'application/rtf',
  txt: 'text/plain',
  mp4: 'video/mp4',
  mkv: 'video/x-matroska',
  avi: 'video/x-msvideo',
  mov: 'video/quicktime',
  wmv: 'video/x-ms-wmv',
  mp3: 'audio/mpeg',
  wav: 'audio/wav',
  aac: 'audio/aac',
} as const satisfies Record<string, string>;

export type KnownExtension = keyof typeof EXTENSION_MIME_MAP;
export const UNKNOWN_MIME_TYPE = 'application/octet-stream';

/** Uses `hasOwn`, as extensions are untrusted: "constructor" must not match. */
const isKnownExtension = (extension: string): extension is KnownExtension =>
  Object.hasOwn(EXTENSION_MIME_MAP, extension);

/** Converts the extensions of an `accept` attribute to MIME types, without duplicates. */
export function extensionAcceptToMimeTypes(accept: string): string[] {
  const extensions = accept.split(',').map((piece) => piece.trim().replace(/^\./, '').toLowerCase());
  return [...new Set(extensions.filter(isKnownExtension).map((extension) => EXTENSION_MIME_MAP[extension]))];
}

/** The MIME type for a file name; undefined if the extension is unknown. */
export const mimeTypeOfName = (name: string): string | undefined =>
  extensionAcceptToMimeTypes(name.split('.').at(-1) ?? '')[0];
