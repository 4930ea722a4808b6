import { normalizeForSearch } from '@/platform/normalize-for-search';
import type { UserFile } from '@/navigation/types';

/** The files that a search means; of one member only, where the user may see everybody's. */
export function findFiles(files: readonly UserFile[], search: string, memberId: string | null): UserFile[] {
  const wanted = normalizeForSearch(search);
  return files.filter(
    ({ id, meta, chat_name, user_id }) =>
      (memberId === null || String(user_id) === memberId) &&
      [meta?.file_name, chat_name, String(id)].some((text) => normalizeForSearch(text).includes(wanted)),
  );
}
