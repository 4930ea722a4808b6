import { messagesOf } from '../chat/message-store';
import { newChat, type ChatRecord } from '../chat/records';
import { chats } from '../chat/seed';
import type { World } from '../core';
import type { CheckTask } from './records';

/** The name of a task's chat. */
function nameOf({ items, to_confirm }: CheckTask): string {
  const [first] = items;
  if (to_confirm || !first) return '名片背调';
  return items.length > 1 ? `${first.company_name} 等 ${items.length} 家背调` : `${first.company_name} 背调`;
}

/** Creates a task's chat with the request as its first message. */
export function createChat(world: World, task: CheckTask): ChatRecord {
  const time = world.time();
  const { user_id, items, extra_note, card_files = [], to_confirm } = task;
  const chat = newChat(world.nextId('chat'), user_id, nameOf(task), time);
  if (items.length === 1 && !to_confirm) chat.company_name = items[0]?.company_name ?? null;
  const names = items.map(({ company_name }) => company_name);
  const request = to_confirm
    ? '请识别这些图片里的公司，并做背景调查。'
    : names.length > 1
      ? `请对以下 ${names.length} 家公司做背景调查：\n${names.join('\n')}`
      : `请对 ${names[0]} 做背景调查。`;
  chat.latest_message = request.split('\n')[0] ?? '';
  world.get(chats).unshift(chat);
  messagesOf(world, chat.id).push({
    id: world.nextId('chat-message'),
    chat_id: chat.id,
    created_at: time,
    type: 'USER',
    message: extra_note ? `${request}\n\n补充说明：${extra_note}` : request,
    files: card_files.map(({ origin_file_name = '图片', ...file }) => ({ ...file, origin_file_name })),
    quotes: [],
  });
  return chat;
}

/** Renames the chat once the companies on the cards are known. */
export function renameChat(world: World, task: CheckTask): void {
  const chat = world.byId(chats, task.chat_id);
  if (chat) chat.name = nameOf(task);
}
