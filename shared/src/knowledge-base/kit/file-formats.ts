/*
 * Formats the metadata of library files for display: source, type, size, storage use, time and
 * location. Type labels come from the extension first and from the MIME type second, and locations
 * are reduced to the folder that tells the user something. Missing or unusable values lead to a
 * dash, a generic label or an empty text, so callers can pass incomplete records.
 */
import { readUtc } from '@/platform/time';
import { formatFileSize } from '@/design/values/file-size';
import { clockTime, monthAndDay } from '@/platform/time/digits';

/** The fields of a library file that are formatted here. */
interface KbFormattedFile {
  name?: string | null;
  mime?: string | null;
  sizeBytes?: number | null;
  source?: string | null;
  location?: string | null;
  chatName?: string | null;
  kb?: { path?: string | null } | null;
}

const SOURCE_LABELS: Record<string, string> = {
  kb: '档案文件',
  report: '报告',
  attachment: '对话附件',
  other: '其他',
};
export const sourceLabel = (source: string | null | undefined): string =>
  SOURCE_LABELS[source ?? ''] ?? '未知来源';

const pathOnly = (path: string | null | undefined): string => (path ?? '').split(/[?#]/, 1)[0] ?? '';

/** The extension in lower case; '' for none and for dotfiles. The "#" in "PO #12.pdf" belongs to the name. */
export function extensionOf(file: string | null | undefined): string {
  // A bare name with "#" that ends in a dot and letters is kept whole, so "PO #12.pdf" gives
  // "pdf". Others lose their query and fragment first: "a.pdf#page=2" becomes "a.pdf".
  const path = /^[^?/]*#[^?/]*\.[a-z]+$/i.test(file ?? '') ? file : pathOnly(file);
  const name = path?.split('/').at(-1) ?? '';
  const dot = name.lastIndexOf('.');
  // Position 0 is a dotfile and -1 means no dot; both give ''.
  return dot > 0 ? name.slice(dot + 1).toLowerCase() : '';
}

const MB = 1024 ** 2;
const GB = 1024 ** 3;
/**
 * Zero counts as a known size, unlike null, NaN and negative numbers.
 */
const isSize = (size: unknown): size is number =>
  typeof size === 'number' && Number.isFinite(size) && size >= 0;

export function formatSpaceUsage(size: number | null | undefined): string {
  if (!isSize(size)) return '—';
  return size >= GB ? `${(size / GB).toFixed(1)} GB` : `${(size / MB).toFixed(1)} MB`;
}

/** Formats "1.5/5 GB". A used size too small for the limit's unit gets its own unit. */
export function formatSpacePair(used: number | null | undefined, limit: number | null | undefined): string {
  if (!isSize(used) || !isSize(limit) || limit === 0) return '—';
  // The limit alone picks the unit, so that both numbers share it.
  const [unit, size] = limit >= GB ? (['GB', GB] as const) : (['MB', MB] as const);
  const [left = '', right] = [used, limit].map((bytes) => (bytes / size).toFixed(1).replace(/\.0$/, ''));
  // 20 MB of 5 GB rounds to "0" in GB, which would look unused, so the result is "20.0 MB/5 GB". A
  // use of exactly zero stays "0".
  return `${used > 0 && left === '0' ? formatSpaceUsage(used) : left}/${right} ${unit}`;
}

/**
 * Rounds first and then groups the digits: 1234.5 gives "1,235".
 */
export const formatCount = (count: unknown): string =>
  typeof count === 'number' && Number.isFinite(count) ? Math.round(count).toLocaleString('en') : '0';

export function formatAbsoluteTime(text: string | null | undefined): string {
  const date = readUtc(text);
  return date ? `${date.getFullYear()}-${monthAndDay(date)} ${clockTime(date)}` : '—';
}

const EXTENSION_LABELS: readonly [label: string, extensions: string][] = [
  ['网页', 'html htm'],
  ['Markdown', 'md markdown'],
  ['文本', 'txt'],
  ['PDF 文档', 'pdf'],
  ['Word 文档', 'doc docx'],
  ['演示文稿', 'ppt pptx'],
  ['表格', 'xls xlsx csv'],
  ['图片', 'png jpg jpeg gif webp svg'],
  ['压缩包', 'zip rar 7z'],
];
/**
 * The first match wins, so the order matters: `text/csv` is caught by the pattern for text before
 * the one for tables.
 */
const BY_MIME: readonly [label: string, mime: RegExp][] = [
  ['图片', /^image\//],
  ['文本', /^text\//],
  ['PDF 文档', /^application\/pdf$/],
  ['Word 文档', /word/],
  ['演示文稿', /presentation|powerpoint/],
  ['表格', /sheet|excel|csv/],
  ['压缩包', /zip|compressed/],
];
export function fileTypeLabel({ name, mime }: KbFormattedFile): string {
  const extension = extensionOf(name);
  const known =
    EXTENSION_LABELS.find(([, extensions]) => extensions.split(' ').includes(extension)) ??
    BY_MIME.find(([, pattern]) => pattern.test((mime ?? '').toLowerCase()));
  // An extension without a label is shown in capitals, such as "DWG"; without one, 文件 remains.
  return known?.[0] ?? (extension.toUpperCase() || '文件');
}
export const fileMetaLine = (file: KbFormattedFile): string =>
  `${fileTypeLabel(file)} · ${formatFileSize(file.sizeBytes)}`;

/** Folders of the service's storage, which mean nothing to the user. */
const KB_ROOT_SEGMENTS = new Set(['wiki', 'deliverables', 'raw', 'upload', 'uploads', 'src', 'assets', 'kb']);
/**
 * Drops the file name and takes the deepest folder that isn't a storage folder: "/wiki/产品/a.md"
 * gives 产品, "/wiki/a.md" gives ''.
 */
export const kbDirectoryOf = (path: string | null | undefined): string =>
  pathOnly(path)
    .split('/')
    .filter(Boolean)
    .slice(0, -1)
    .findLast((folder) => !KB_ROOT_SEGMENTS.has(folder.toLowerCase())) ?? '';

/**
 * Archive files show location and folder joined by " / ", skipping empty parts; files from any
 * other source show their conversation.
 */
export function fileLocationLabel({ source, location, chatName, kb }: KbFormattedFile): string {
  if (source === 'kb')
    return [(location ?? '').trim(), kbDirectoryOf(kb?.path)].filter(Boolean).join(' / ') || '—';
  const chat = (chatName ?? location ?? '').trim();
  return chat ? `对话：${chat}` : '—';
}
