import { useState } from 'react';
import { ChatContext } from '@/conversation/chat-context';
import { loadedData, useReading } from '@/core/reading';
import { showGlobalToast } from '@/design/theme';
import { sizeInUnits } from '@/design/values/file-size';

export const formatCacheSize = (bytes: number | undefined): string =>
  bytes && bytes > 0 ? sizeInUnits(bytes, [1, 2, 2]) : '0 B';

/** The size of the chat cache on this device, and an action that clears it. */
export function useChatCache(errorText: string) {
  const chat = ChatContext.useStoreApi();
  const reading = useReading(
    ['chat cache'],
    async () => ({ data: await chat.getState().getCacheStats(), status: 200 }),
    { forGuests: true },
  );
  const { failure, retry } = reading;
  const data = loadedData(reading);
  const [isClearing, setClearing] = useState(false);
  return {
    size: data ? formatCacheSize(data.memoryBytes + data.storageBytes) : failure ? '无法读取' : null,
    isClearing,
    async clear() {
      if (isClearing) return;
      setClearing(true);
      try {
        await chat.getState().clearAllCache();
        await retry();
        showGlobalToast('聊天缓存已清除', 'success');
      } catch (error) {
        console.error('The cached chats could not be cleared:', error);
        showGlobalToast(errorText, 'error');
      }
      setClearing(false);
    },
  };
}
