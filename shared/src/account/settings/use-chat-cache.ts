import { useState } from 'react';
import { ChatContext } from '@/conversation/chat-context';
import { useReading } from '@/core/reading';
import { showGlobalToast } from '@/design/theme';
import { formatCacheSize } from './cache-size';

/** What the chats take up on this device, and the way to clear it. */
export function useChatCache(failed: string) {
  const chat = ChatContext.useStoreApi();
  const { data, isLoading, retry } = useReading(['chat cache'], async () => ({
    data: await chat.getState().getCacheStats(),
    status: 200,
  }));
  const [isClearing, setClearing] = useState(false);
  return {
    size: isLoading && !data ? null : formatCacheSize(data && data.memoryBytes + data.storageBytes),
    isClearing,
    async clear() {
      if (isClearing) return;
      setClearing(true);
      try {
        await chat.getState().clearAllCache();
        await retry();
        showGlobalToast('聊天缓存已清除', 'success');
      } catch (failure) {
        console.error('The cached chats could not be cleared:', failure);
        showGlobalToast(failed, 'error');
      }
      setClearing(false);
    },
  };
}
