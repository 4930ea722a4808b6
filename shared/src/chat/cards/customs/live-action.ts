import { useMemo, useState } from 'react';
import { useCrossPlatformEvent } from '@/platform/events';
import { extractTendataActionsFromMessage } from '@/conversation/results/actions';
import type { ChatMessage, MessageId, TendataMessageAction } from '@/conversation/types';

type Action = TendataMessageAction | undefined;

/** Returns the action with the most records. If equal, more rounds decide, then the last argument. */
function pickLatestTendataAction(...actions: Action[]): Action {
  return actions.reduce((chosen, next) => {
    if (!next || !chosen) return next ?? chosen;
    const more = next.record.length - chosen.record.length;
    const rounds = (next.record_size?.length ?? 0) - (chosen.record_size?.length ?? 0);
    return more > 0 || (more === 0 && rounds >= 0) ? next : chosen;
  }, undefined);
}

/** Some events name no chat. */
const shouldHandleTendataSidebarEvent = (eventChatId: number | undefined, chatId: number): boolean =>
  !eventChatId || !chatId || String(eventChatId) === String(chatId);

const isAction = (value: unknown): value is TendataMessageAction =>
  Array.isArray((value as { record?: unknown } | null)?.record);

/** Returns the customs records received so far, from the message or from the events that announced them. */
export function useLiveTendataAction(
  messageId: MessageId,
  chatId: number,
  message: ChatMessage | undefined,
  initial: Action,
): Action {
  const [announced, setAnnounced] = useState<Action>();
  const actions = message?.actions;
  // Memoised: parsing thousands of records on every streamed word would block the page.
  const stored = useMemo(() => actions && extractTendataActionsFromMessage({ actions })[0], [actions]);
  useCrossPlatformEvent('chat:tendataSidebarOpen', (event) => {
    const isSameMessage = event?.messageId === String(messageId);
    const isSameChat = shouldHandleTendataSidebarEvent(event?.chatId, chatId);
    if (isSameMessage && isSameChat && isAction(event?.action)) setAnnounced(event.action);
  });
  return pickLatestTendataAction(stored, announced, initial);
}
