import type { ChatMessageFile } from '@/conversation/types';
import type { ChatRecord } from '../chat/records';
import { chats } from '../chat/seed';
import { defineData, type World } from '../core';
import { putObject, readObject } from '../storage/seed';
import { placeOf, type FileRecord } from './records';
import { seededFiles } from './seeded';

export const files = defineData('files', ({ world }): FileRecord[] =>
  seededFiles(world).map(({ record }) => record),
);

/** The chat from which a file comes, unless it was deleted. */
export const chatOfFile = (world: World, { chat_id }: FileRecord): ChatRecord | undefined =>
  world.byId(chats, chat_id);

export const contentOf = (world: World, file: Pick<FileRecord, 'key' | 'source'>): Uint8Array | undefined =>
  readObject(world, placeOf(file))?.content;

function addFile(
  world: World,
  chat: ChatRecord,
  file: Pick<FileRecord, 'key' | 'source'> & FileRecord['meta'],
): void {
  const { key, source, ...meta } = file;
  const all = world.get(files);
  const existing = all.find((other) => other.key === key);
  if (existing) {
    existing.created_at = world.time();
    return;
  }
  all.push({
    id: world.nextId('file'),
    user_id: chat.user_id,
    key,
    source,
    chat_id: chat.id,
    chat_name: chat.name,
    favorite_item_id: null,
    meta,
    created_at: world.time(),
  });
}

/** Stores a report and adds it to the files of its chat. */
export function addReport(
  world: World,
  chat: ChatRecord,
  { key, name, markdown }: { key: string; name: string; markdown: string },
): void {
  const size = new TextEncoder().encode(markdown).length;
  putObject(world, `files/${key}`, markdown, 'text/markdown');
  addFile(world, chat, { key, source: 'report', file_name: `${name}.md`, mime_type: 'text/markdown', size });
}

/** Adds a file uploaded with a message to the files of the chat. */
export function addAttachment(world: World, chat: ChatRecord, upload: ChatMessageFile): void {
  const { key, mime_type, origin_file_name: file_name, size_bytes } = upload;
  addFile(world, chat, { key, source: 'attachment', file_name, mime_type, size: size_bytes ?? 0 });
}
