import type { FileLibraryItem } from '@/conversation/library/types';
import { extensionOf } from '../../kit/file-formats';
import { isImage, isPdf } from '../file-display';

type FilePreviewKind =
  | 'kb-page'
  | 'kb-image'
  | 'kb-pdf'
  | 'tendata'
  | 'file-image'
  | 'file-pdf'
  | 'file-text'
  | 'unsupported';

const MARKDOWN_EXTENSIONS = new Set(['md', 'markdown']);
const TEXT_EXTENSIONS = new Set([...MARKDOWN_EXTENSIONS, 'mdx', 'txt']);

const isKbPage = ({ source, kb, name }: FileLibraryItem): boolean =>
  source === 'kb' && (kb?.kind === 'page' || MARKDOWN_EXTENSIONS.has(extensionOf(name)));

/** The kind of preview for a file. */
export function resolvePreviewKind(item: FileLibraryItem): FilePreviewKind {
  const { kb, file, name } = item;
  const extension = extensionOf(name);
  if (kb?.path) {
    if (isKbPage(item)) return 'kb-page';
    if (isImage(item)) return 'kb-image';
    if (isPdf(item)) return 'kb-pdf';
  }
  if (file?.key) {
    if (file.type === 'tendata' && file.tendataId) return 'tendata';
    if (isImage(item)) return 'file-image';
    if (isPdf(item)) return 'file-pdf';
    if (TEXT_EXTENSIONS.has(extension)) return 'file-text';
  }
  return 'unsupported';
}
