import { useMemo, useState } from 'react';
import { useCrossPlatformEvent } from '@/platform/events';
import { extractTendataActionsFromMessage } from '@/conversation/results/actions';
import type { ChatMessage, MessageId, TendataMessageAction } from '@/conversation/types';

type Action = TendataMessageAction | undefined;

/** More records win, then more rounds, then the later one. */
export function pickLatestTendataAction(...actions: Action[]): Action {
  return actions.reduce((chosen, next) => {
    if (!next || !chosen) return next ?? chosen;
    const more = next.record.length - chosen.record.length;
    const rounds = (next.record_size?.length ?? 0) - (chosen.record_size?.length ?? 0);
    return more > 0 || (more === 0 && rounds >= 0) ? next : chosen;
  }, undefined);
}

const isAction = (value: unknown): value is TendataMessageAction =>
  Array.isArray((value as { record?: unknown } | null)?.record);

/** Whoever names no chat means every view of the message. */
const shouldHandleTendataSidebarEvent = (eventChatId: number | undefined, scopeChatId: number): boolean =>
  !eventChatId || !scopeChatId || String(eventChatId) === String(scopeChatId);

/** The customs records of a message as far as they have come, from the message itself or from what announced them. */
export function useLiveTendataAction(
  messageId: MessageId,
  chatId: number,
  message: ChatMessage | undefined,
  initial: Action,
): Action {
  const [announced, setAnnounced] = useState<Action>();
  const actions = message?.actions;
  // Reading thousands of records again with every word of the answer would stall it.
  const held = useMemo(() => actions && extractTendataActionsFromMessage({ actions })[0], [actions]);
  useCrossPlatformEvent('chat:tendataSidebarOpen', (event) => {
    const isMine = event?.messageId === String(messageId);
    const isHere = shouldHandleTendataSidebarEvent(event?.chatId, chatId);
    if (isMine && isHere && isAction(event?.action)) setAnnounced(event.action);
  });
  return pickLatestTendataAction(held, announced, initial);
}
