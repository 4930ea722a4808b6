/*
 * Maps a file's name, MIME type, source and capabilities to the small visual signs beside it. The
 * functions are pure and keep no state, and a file that matches no group gets the plain file icon
 * in a neutral tone.
 */
import type { FileLibraryItem } from '@/conversation/library/types';
import type { KbIconName, KbTone } from '../kit';
import { extensionOf } from '../kit/file-formats';
import { sourceStatus } from '../sites/status';

const IMAGE_EXT = new Set(['png', 'jpg', 'jpeg', 'gif', 'webp', 'svg', 'bmp']);
/**
 * Extensions drawn as a book; the groups do not overlap, so their order in `iconSpecOf` matters
 * only against the MIME type.
 */
const PAGES = new Set(['md', 'markdown', 'html', 'htm']);
const SHEETS = new Set(['xls', 'xlsx', 'csv']);

type Named = Pick<FileLibraryItem, 'name' | 'mime'>;

export const isImage = ({ name, mime }: Named): boolean =>
  IMAGE_EXT.has(extensionOf(name)) || (mime ?? '').toLowerCase().startsWith('image/');
export const isPdf = ({ name, mime }: Named): boolean =>
  extensionOf(name) === 'pdf' || mime === 'application/pdf';

/** What kind of file it is, at a glance. */
export function iconSpecOf(item: Named): { icon: KbIconName; tone: KbTone } {
  const extension = extensionOf(item.name);
  if (isImage(item)) return { icon: 'image', tone: 'warning' };
  if (PAGES.has(extension)) return { icon: 'book', tone: 'brand' };
  return SHEETS.has(extension) ? { icon: 'layers', tone: 'brand' } : { icon: 'file', tone: 'neutral' };
}

/**
 * Keyed by plain strings, so the compiler does not report a source missing here; its lookup gives
 * undefined.
 */
export const SOURCE_ICONS: Record<string, KbIconName> = {
  kb: 'database',
  report: 'book',
  attachment: 'file',
  other: 'layers',
};

/** How a file stands: how it was collected, or whether it can be used in a chat. */
export function statusPillOf({
  source,
  status,
  capabilities,
}: FileLibraryItem): { label: string; tone: KbTone } | null {
  // A knowledge base file returns here in either case, so its capabilities never produce a pill.
  if (source === 'kb') return status ? sourceStatus(status) : null;
  // Being usable in a chat outranks a missing preview: a file with both facts shows 可引用.
  if (capabilities?.reference) return { label: '可引用', tone: 'success' };
  const isBlind = capabilities && !capabilities.preview && capabilities.download;
  return isBlind ? { label: '不可预览', tone: 'neutral' } : null;
}
