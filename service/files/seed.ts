import { part, type World } from '../core/world';
import { putObject } from '../storage/seed';
import type { FileRecord } from './records';

export const files = part('files', (): FileRecord[] => []);

/** Stores a report under its key and lists it among the files of its chat. */
export function addReport(
  world: World,
  chat: { id: number; name: string; user_id: string },
  { key, name, markdown }: { key: string; name: string; markdown: string },
): void {
  putObject(world, 'files', key, markdown, 'text/markdown');
  const all = world.get(files);
  const known = all.find((file) => file.key === key);
  if (known) {
    known.created_at = world.time();
    return;
  }
  all.push({
    id: world.nextId('file'),
    user_id: chat.user_id,
    key,
    source: 'report',
    chat_id: chat.id,
    chat_name: chat.name,
    favorite_item_id: null,
    meta: {
      file_name: `${name}.md`,
      mime_type: 'text/markdown',
      size: new TextEncoder().encode(markdown).length,
    },
    created_at: world.time(),
  });
}
