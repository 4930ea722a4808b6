import { useEffect, useEffectEvent } from 'react';
import { ChatContext, useChatContext } from '@/conversation/chat-context';
import type { ComposerStore, SendOptions } from './composer-store';

/** Uploads the pictures of another screen's request and sends its prompt, once its chat is open. */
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
    if (expected !== undefined && String(expected) !== String(chatId)) return;
    const extras = consumePendingComposerExtras();
    const { presetImages = [], autoSend, prompt = '', promptQuotes = [] } = extras ?? {};
    const presetFiles = presetImages.length ? await upload(presetImages) : undefined;
    if (!autoSend) return;
    // Without its pictures the prompt would be a different question, so it is not sent.
    if (presetFiles === null) composer.fillIfEmpty(prompt, promptQuotes);
    else send(prompt.trim(), { presetFiles, promptQuotes });
  });
  useEffect(() => void applyExtras(), [version, chatId]);
}
