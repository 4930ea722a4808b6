import { useEffect, useEffectEvent } from 'react';
import { ChatContext, useChatContext } from '@/conversation/chat-context';
import { composerQuoteKey } from '@/conversation/merge-composer-quotes';
import type { ComposerStore, SendOptions } from './composer-store';
import { tryAcquireAutoSendLock } from './recent-sends';

const asId = (id: unknown): string => (Number(id) > 0 ? String(id) : '-1');

/** Applies text and files that another screen has prepared for this chat, once it is open. */
export function useComposerExtras(
  chatId: number,
  composer: ComposerStore,
  send: (prompt: string, request: Pick<SendOptions, 'presetFiles' | 'promptQuotes'>) => void,
): void {
  const chat = ChatContext.useStoreApi();
  const version = useChatContext((state) => state.composerExtrasVersion);
  const upload = async (pictures: readonly File[]) => {
    const { CHAT_IMAGE_INTENT_LIMIT, fileToComposerAsset } = await import('@/design/values/attachments');
    return composer.attachments
      .getState()
      .uploadComposerAttachments(pictures.map(fileToComposerAsset), CHAT_IMAGE_INTENT_LIMIT);
  };
  const applyExtras = useEffectEvent(async () => {
    const { peekPendingComposerExtras, consumePendingComposerExtras } = chat.getState();
    const expected = peekPendingComposerExtras()?.expectedConversationId;
    const isForAnyChat = expected === undefined || expected === null || expected === '';
    if (!isForAnyChat && asId(expected) !== asId(chatId)) return;
    const { presetImages = [], autoSend, promptQuotes, ...extras } = consumePendingComposerExtras() ?? {};
    const presetFiles = presetImages.length ? await upload(presetImages) : undefined;
    const prompt = extras.prompt?.trim();
    if (!autoSend || !prompt) return;
    // Without its pictures the prompt would be a different question, so it is not sent.
    if (presetFiles === null) composer.fillIfEmpty(prompt, promptQuotes);
    // The same prompt for another company is a new request.
    else if (tryAcquireAutoSendLock([prompt, ...(promptQuotes ?? []).map(composerQuoteKey)].join(' ')))
      send(prompt, { presetFiles, promptQuotes });
  });
  useEffect(() => void applyExtras(), [version, chatId]);
}
