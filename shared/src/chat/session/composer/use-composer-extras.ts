import { useEffect } from 'react';
import { chatContext, useChatContext } from '../chat-context';

const asId = (id: unknown): string => (Number(id) > 0 ? String(id) : '-1');

/** Takes what another screen has left for this chat's composer, once its chat is the open one. */
export function useComposerExtras(chatId: number, send: (prompt: string) => void): void {
  const chat = chatContext.useStoreApi();
  const version = useChatContext((state) => state.composerExtrasVersion);
  useEffect(() => {
    const { peekPendingComposerExtras, consumePendingComposerExtras } = chat.getState();
    const waiting = peekPendingComposerExtras();
    if (!waiting) return;
    const { expectedConversationId } = waiting;
    if (expectedConversationId !== undefined && asId(expectedConversationId) !== asId(chatId)) return;
    const extras = consumePendingComposerExtras();
    if (extras?.autoSend && extras.prompt?.trim()) send(extras.prompt);
    // oxlint-disable-next-line react/exhaustive-deps -- what waits is taken once, with the newest `send`
  }, [chat, version, chatId]);
}
