import { secureBase36 } from '@/core/random-id';
import { EXTENSION_MIME_MAP, UNKNOWN_MIME_TYPE } from '@/platform/mime';
import { CHAT_ATTACHMENT_EXTENSIONS, IMAGE_EXTENSIONS } from './attachment-extensions';

/** Maximum number of preset pictures that a composer intent may add. */
export const CHAT_IMAGE_INTENT_LIMIT = 16;
export const CHAT_ATTACHMENT_MAX_MB = 10;
export const CHAT_ATTACHMENT_MAX_SIZE_BYTES = CHAT_ATTACHMENT_MAX_MB * 1024 * 1024;

export const EXTENSION_TO_MIME: ReadonlyMap<string, string> = new Map(
  CHAT_ATTACHMENT_EXTENSIONS.map((extension) => [extension, EXTENSION_MIME_MAP[extension]]),
);
/** If several extensions have the same type, the first one is used. */
export const MIME_TO_EXTENSION: ReadonlyMap<string, string> = new Map([
  ...[...EXTENSION_TO_MIME].map(([extension, type]): [string, string] => [type, extension]).toReversed(),
  ['image/jpg', 'jpg'],
  ['text/rtf', 'rtf'],
  ['audio/wave', 'wav'],
]);

const DEFAULT_FILE_ICON = 'file/md.png';
export const FILE_ICON_BY_EXT: ReadonlyMap<string, string> = new Map(
  Object.entries({
    pdf: 'pdf',
    'docx doc': 'docx',
    'pptx ppt': 'pptx',
    'xlsx xls xlsm': 'xlsx',
    'md markdown': 'md',
    'html htm': 'html',
    rtf: 'rtf',
    txt: 'txt',
    csv: 'csv',
  }).flatMap(([names, picture]) =>
    names.split(' ').map((extension): [string, string] => [extension, `file/${picture}.png`]),
  ),
);
export const getAttachmentFileIcon = (extension: string): string =>
  FILE_ICON_BY_EXT.get(extension.toLowerCase()) ?? DEFAULT_FILE_ICON;

/** A file as described by a picker; only `ComposerAsset` contains the file itself. */
interface AttachmentAsset {
  fileName?: string | null;
  type?: string | null;
  uri?: string | null;
  fileSize?: number | null;
}
export interface ComposerAsset {
  uri: string;
  fileName: string;
  type: string | null;
  fileSize: number;
  file: File;
}

export const extensionFromNameOrUri = (text: string | null | undefined): string =>
  /\.([a-z\d]+)$/i.exec((text ?? '').split('?', 1)[0] ?? '')?.[1]?.toLowerCase() ?? '';

const lower = (text: string | null | undefined): string => (text ?? '').toLowerCase();

export const inferAttachmentExtension = ({ fileName, type, uri }: AttachmentAsset): string =>
  extensionFromNameOrUri(fileName) || MIME_TO_EXTENSION.get(lower(type)) || extensionFromNameOrUri(uri);

/** Falls back to the extension when the picker provides no useful type, for example just "image". */
export function normalizeAttachmentMimeType({ type }: AttachmentAsset, extension: string): string {
  if (type && !['image', UNKNOWN_MIME_TYPE].includes(lower(type))) return type;
  return EXTENSION_TO_MIME.get(extension.toLowerCase()) ?? UNKNOWN_MIME_TYPE;
}

export const isImageAttachment = (mimeType: string | null | undefined, extension: string): boolean =>
  lower(mimeType).startsWith('image/') ||
  (IMAGE_EXTENSIONS as readonly string[]).includes(extension.toLowerCase());

export const isAllowedChatAttachmentAsset = (asset: AttachmentAsset): boolean =>
  EXTENSION_TO_MIME.has(inferAttachmentExtension(asset)) || MIME_TO_EXTENSION.has(lower(asset.type));

const KB = 1024;
const inUnit = (value: number): string => (value >= 10 ? value.toFixed(0) : String(Number(value.toFixed(2))));

export function formatAttachmentSize(size: number | null | undefined): string {
  if (typeof size !== 'number' || !Number.isFinite(size) || size < 0) return '';
  if (size < KB) return `${Math.max(size, 1)}B`;
  return size < KB * KB ? `${inUnit(size / KB)}KB` : `${inUnit(size / KB / KB)}MB`;
}

/** The name of an uploaded object, without its folder. Must be unguessable: anyone who knows it can read the file. */
export function buildChatAttachmentObjectName(extension: string, index: number, now = Date.now()): string {
  const ending = extension.toLowerCase().replaceAll(/[^a-z\d]/g, '') || 'bin';
  return `chat-file-${now}-${index}-${secureBase36(8)}.${ending}`;
}

export const resolveAttachmentDisplayName = (
  fileName: string | null | undefined,
  extension: string,
): string => fileName?.trim() || `file.${extension.toLowerCase() || 'bin'}`;

/** Derives a readable name from a storage key, if the file name is unknown. */
export function displayNameFromStorageKey(key: string): string {
  const segment = key.slice(key.lastIndexOf('/') + 1) || key;
  const [, kind, ending] = /^chat-(file|image)-\d+-\d+-[a-z\d]+\.([a-z\d]+)$/i.exec(segment) ?? [];
  if (kind && ending) return `${kind.toLowerCase()}.${ending.toLowerCase()}`;
  return segment.replace(/^\d+(?:-\d+)?-[a-z\d]+-/i, '') || segment;
}

export function fileToComposerAsset(file: File): ComposerAsset {
  let uri = '';
  try {
    uri = URL.createObjectURL(file);
  } catch {
    // Only the preview needs the URL.
  }
  return { uri, fileName: file.name, type: file.type || null, fileSize: file.size, file };
}
