import { UNKNOWN_MIME_TYPE } from '@/platform/mime';
import type { FileReference } from '../types';
import type { FileLibraryItem } from './types';

/** Converts a library item to a message reference, or returns null if required fields are missing. */
export function toReferencePayload(item: FileLibraryItem): FileReference | null {
  const { name, mime, sizeBytes, source, kb, file } = item;
  const common = {
    origin_file_name: name,
    mime_type: mime || UNKNOWN_MIME_TYPE,
    size_bytes: sizeBytes ?? null,
  };
  if (source === 'kb') return kb?.path ? { source, key: '', kb_path: kb.path, ...common } : null;
  if (file?.fileId === undefined || file.fileId === null || !file.key) return null;
  return {
    source: source === 'report' ? 'report' : 'attachment',
    key: file.key,
    file_id: file.fileId,
    ...common,
  };
}
