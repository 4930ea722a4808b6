import { getGlobalStorageManager } from '../storage/storage-factory';

/** Stores whether the chat's large promotion card has already opened its preview for this user. */

const keyOf = (userId: string): string => `chat_promo_large_card_preview_knowledge_base_${userId}`;
const OPTIONS = { namespace: 'chat', type: 'local' } as const;

export async function hasSeenChatPromoLargeCardPreview(userId: string): Promise<boolean> {
  try {
    return (await getGlobalStorageManager().get(keyOf(userId), OPTIONS)) === true;
  } catch (error) {
    console.error('[chatPromoLargeCardPreview] Failed to load:', error);
    return false;
  }
}

export async function markChatPromoLargeCardPreviewSeen(userId: string): Promise<void> {
  try {
    await getGlobalStorageManager().set(keyOf(userId), true, OPTIONS);
  } catch (error) {
    console.error('[chatPromoLargeCardPreview] Failed to save:', error);
  }
}
