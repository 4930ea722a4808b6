import { getGlobalStorageManager } from '@/core/storage';
import type { ChatMessageCache } from './message-cache';
import { CHAT_OPTIONS, keysWith, STORAGE_KEY_PREFIX } from './stored-messages';

/** Returns the number of stored chats and their size, at two bytes per character. */
async function measureStored(): Promise<{ count: number; bytes: number }> {
  const keys = await keysWith(STORAGE_KEY_PREFIX).catch((error: unknown) => {
    console.error('Failed to get cache stats from storage:', error);
    return [];
  });
  const sizes = await Promise.all(
    keys.map((key) =>
      getGlobalStorageManager()
        .get(key, CHAT_OPTIONS)
        .then((value) => 2 * JSON.stringify(value).length)
        .catch(() => 0),
    ),
  );
  return { count: keys.length, bytes: sizes.reduce((sum, size) => sum + size, 0) };
}

/** Measures the chats in memory and on the device. */
export async function readCacheStats(messages: ChatMessageCache) {
  const lists = messages.chats().map(([, list]) => list);
  const { count, bytes } = await measureStored();
  return {
    memoryChats: lists.length,
    memoryMessages: lists.reduce((sum, list) => sum + list.length, 0),
    memoryBytes: lists.reduce((sum, list) => sum + 2 * JSON.stringify(list).length, 0),
    storageChatKeys: count,
    storageBytes: bytes,
  };
}
