import { useEffect, useEffectEvent } from 'react';
import type { ChatMessageFile } from '@/conversation/types';
import { chatContext, useChatContext } from '@/conversation/chat-context';
import type { ComposerStore } from './composer-store';
import { tryAcquireAutoSendLock } from './recent-sends';

const asId = (id: unknown): string => (Number(id) > 0 ? String(id) : '-1');

/** Takes what another screen has left for this chat's composer, once its chat is the open one. */
export function useComposerExtras(
  chatId: number,
  composer: ComposerStore,
  send: (prompt: string, presetFiles?: ChatMessageFile[]) => void,
): void {
  const chat = chatContext.useStoreApi();
  const version = useChatContext((state) => state.composerExtrasVersion);
  const upload = async (pictures: readonly File[]) => {
    const { CHAT_IMAGE_INTENT_LIMIT, fileToComposerAsset } = await import('@/design/values/attachments');
    return composer.attachments.getState().upload(pictures.map(fileToComposerAsset), CHAT_IMAGE_INTENT_LIMIT);
  };
  const take = useEffectEvent(async () => {
    const { peekPendingComposerExtras, consumePendingComposerExtras } = chat.getState();
    const expected = peekPendingComposerExtras()?.expectedConversationId;
    const isForAnyChat = expected === undefined || expected === null || expected === '';
    if (!isForAnyChat && asId(expected) !== asId(chatId)) return;
    const { presetImages = [], autoSend, prompt = '' } = consumePendingComposerExtras() ?? {};
    const files = presetImages.length ? await upload(presetImages) : undefined;
    if (!autoSend || !prompt.trim()) return;
    // Without its pictures the prompt would ask something else: it waits in the box.
    if (files === null) composer.keepText(prompt.trim());
    else if (tryAcquireAutoSendLock(prompt)) send(prompt.trim(), files);
  });
  useEffect(() => void take(), [version, chatId]);
}
