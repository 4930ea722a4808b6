import { trimmedText } from '@/platform/read-value';
import type { ChatMessage } from '../types';

type Files = ChatMessage['files'];

/**
 * Merges two lists of a message's files: the files of `primary`, with missing names taken from `fallback`.
 */
export function mergeChatMessageFilesPreferOrigin(
  primary: Files | null,
  fallback: Files | null,
): NonNullable<Files> {
  if (!primary?.length) return [...(fallback ?? [])];
  const byKey = new Map((fallback ?? []).filter((file) => file.key).map((file) => [file.key, file]));
  return primary.map((file, index) => {
    const partner = byKey.get(file.key) ?? fallback?.[index];
    const name = trimmedText(file.origin_file_name) || trimmedText(partner?.origin_file_name);
    return !name || name === file.origin_file_name ? file : { ...file, origin_file_name: name };
  });
}
