import { normalizeForSearch } from '@/platform/normalize-for-search';
import type { UserFile } from '@/navigation/types';

/** Finds files by name, chat name or id; only of the given member, if any. */
export function findFiles(files: readonly UserFile[], search: string, memberId: string | null): UserFile[] {
  const query = normalizeForSearch(search);
  return files.filter(
    ({ id, meta, chat_name, user_id }) =>
      (memberId === null || String(user_id) === memberId) &&
      [meta?.file_name, chat_name, String(id)].some((text) => normalizeForSearch(text).includes(query)),
  );
}
