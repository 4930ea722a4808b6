/*
 * Chooses the icon, colour and status label for a file in the list. The type is judged by the
 * extension of the name, and for images and PDF also by the MIME type, so files without an
 * extension can still be recognised.
 */
import type { FileLibraryItem } from '@/conversation/library/types';
import type { KbIconName, KbTone } from '../kit';
import { extensionOf } from '../kit/file-formats';
import { sourceStatus } from '../sites/status';

/**
 * Lower case without a dot, the form in which `extensionOf` returns 'pdf' for 'B.PDF'.
 */
const IMAGE_EXT = new Set(['png', 'jpg', 'jpeg', 'gif', 'webp', 'svg', 'bmp']);
const PAGE_EXTENSIONS = new Set(['md', 'markdown', 'html', 'htm']);
const SHEET_EXTENSIONS = new Set(['xls', 'xlsx', 'csv']);

type NamedFile = Pick<FileLibraryItem, 'name' | 'mime'>;

/**
 * Either sign is enough: 'scan' with image/heic is an image, although heic is not in the set.
 */
export const isImage = ({ name, mime }: NamedFile): boolean =>
  IMAGE_EXT.has(extensionOf(name)) || (mime ?? '').toLowerCase().startsWith('image/');
export const isPdf = ({ name, mime }: NamedFile): boolean =>
  extensionOf(name) === 'pdf' || mime === 'application/pdf';

/** Icon and colour for a file's type. */
export function iconSpecOf(item: NamedFile): { icon: KbIconName; tone: KbTone } {
  const extension = extensionOf(item.name);
  // Comes first, so an image MIME type outweighs the extension: 'a.md' with image/png gets the
  // image icon.
  if (isImage(item)) return { icon: 'image', tone: 'warning' };
  if (PAGE_EXTENSIONS.has(extension)) return { icon: 'book', tone: 'brand' };
  return SHEET_EXTENSIONS.has(extension)
    ? { icon: 'layers', tone: 'brand' }
    : { icon: 'file', tone: 'neutral' };
}

export const SOURCE_ICONS: Record<string, KbIconName> = {
  kb: 'database',
  report: 'book',
  attachment: 'file',
  other: 'layers',
};

/** The import status of a file of the knowledge base; for others, whether they can be referenced or previewed. */
export function statusPillOf({
  source,
  status,
  capabilities,
}: FileLibraryItem): { label: string; tone: KbTone } | null {
  if (source === 'kb') return status ? sourceStatus(status) : null;
  if (capabilities?.reference) return { label: '可引用', tone: 'success' };
  // Needs known capabilities that lack the preview but allow the download; otherwise there is no
  // pill.
  const hasNoPreview = capabilities && !capabilities.preview && capabilities.download;
  return hasNoPreview ? { label: '不可预览', tone: 'neutral' } : null;
}
