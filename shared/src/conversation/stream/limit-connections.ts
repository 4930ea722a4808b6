import type { ChatSession } from '../chat-session';
import type { ChatStreamConnection } from './connection';

/**
 * Without HTTP/2, which many proxies take away, a browser opens six connections to a service: as many answers at once
 * would leave none for anything else, not even for the wish to stop one.
 */
const MOST_OPEN = 4;
const BACK_AFTER_MS = 5000;

const opened = new WeakMap<ChatSession, ChatStreamConnection[]>();

/** An answer that nobody looks at goes on without being heard for a while; its stream is resumed where it stopped. */
function rest(session: ChatSession, { chatId }: ChatStreamConnection): void {
  const { streams, states, recovery } = session;
  streams.release(chatId);
  states.setSSEState(chatId, { isReconnecting: true });
  setTimeout(() => {
    if (states.isBusy(chatId) && !streams.isOpen(chatId)) void recovery.recoverChatStream(chatId);
  }, BACK_AFTER_MS);
}

/** Counts a new connection in. Where there are too many, the oldest one in the background gives way. */
export function limitConnections(session: ChatSession, added: ChatStreamConnection): void {
  const { streams, poll } = session;
  const others = (opened.get(session) ?? []).filter(
    (connection) => connection !== added && streams.connection(connection.chatId) === connection,
  );
  opened.set(session, [...others, added]);
  if (others.length < MOST_OPEN) return;
  const oldest = others.find(
    ({ chatId, hasEnded, turn }) =>
      !hasEnded && turn.isAccepted && turn.sent?.mode !== 'replay' && !poll.isWatched(chatId),
  );
  if (oldest) rest(session, oldest);
}
