import type { EmailAttachment } from './types';

const UNITS = ['B', 'KB', 'MB', 'GB'];

/** Formats a size such as "1.18 MB"; empty if unknown. */
export function sizeLabel(size: number | null | undefined): string {
  if (typeof size !== 'number' || !(size >= 0) || !Number.isFinite(size)) return '';
  const step = size < 1 ? 0 : Math.min(Math.floor(Math.log2(size) / 10), UNITS.length - 1);
  return `${Math.round((size / 1024 ** step) * 100) / 100} ${UNITS[step]}`;
}

export const typeLabel = (filename: string | null | undefined): string =>
  filename?.includes('.') ? filename.slice(filename.lastIndexOf('.') + 1).toUpperCase() : '';

export type AttachmentKind = 'picture' | 'text' | 'pdf' | 'other';

export function kindOf({ filename, content_type }: EmailAttachment): AttachmentKind {
  const [type, label] = [content_type?.toLowerCase() ?? '', typeLabel(filename)];
  if (type.startsWith('image/')) return 'picture';
  if (type.includes('text') || label === 'TXT' || label === 'MD') return 'text';
  return type.includes('pdf') || label === 'PDF' ? 'pdf' : 'other';
}
