import { useMemo, useState } from 'react';
import { useCrossPlatformEvent } from '@/platform/events';
import { extractTendataActionsFromMessage } from '@/conversation/results/actions';
import type { ChatMessage, MessageId, TendataMessageAction } from '@/conversation/types';

type Action = TendataMessageAction | undefined;

/**
 * Records and rounds are only added, so the latest action has the most records, or as many in more rounds. If both are equal, the
 * actions are too.
 */
function pickLatestTendataAction(...actions: Action[]): Action {
  return actions.reduce((chosen, next) => {
    if (!next || !chosen) return next ?? chosen;
    const more = next.record.length - chosen.record.length;
    const rounds = (next.record_size?.length ?? 0) - (chosen.record_size?.length ?? 0);
    return more > 0 || (more === 0 && rounds >= 0) ? next : chosen;
  }, undefined);
}

/** Events may lack fields, see `subscribeCrossPlatformEvent`. */
const shouldHandleTendataSidebarEvent = (eventChatId: number | undefined, chatId: number): boolean =>
  !eventChatId || !chatId || String(eventChatId) === String(chatId);

const isAction = (value: unknown): value is TendataMessageAction =>
  Array.isArray((value as { record?: unknown } | null)?.record);

/** Returns the customs records received so far: those of the message, the last event or `initial`. */
export function useLiveTendataAction(
  messageId: MessageId,
  chatId: number,
  message: ChatMessage | null,
  initial: Action,
): Action {
  const [received, setReceived] = useState<Action>();
  const actions = message?.actions;
  // Memoised: parsing thousands of records on every streamed word would block the page.
  const stored = useMemo(() => actions && extractTendataActionsFromMessage({ actions })[0], [actions]);
  useCrossPlatformEvent('chat:tendataSidebarOpen', (event) => {
    const isSameMessage = event?.messageId === String(messageId);
    const isSameChat = shouldHandleTendataSidebarEvent(event?.chatId, chatId);
    if (isSameMessage && isSameChat && isAction(event?.action)) setReceived(event.action);
  });
  return pickLatestTendataAction(stored, received, initial);
}
