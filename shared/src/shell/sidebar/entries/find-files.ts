import type { UserFile } from '@/navigation/types';

export function findFiles(files: readonly UserFile[], search: string): UserFile[] {
  const wanted = search.toLowerCase();
  return files.filter(({ id, meta, chat_name }) =>
    [meta?.file_name, chat_name, String(id)].some((text) => text?.toLowerCase().includes(wanted)),
  );
}
