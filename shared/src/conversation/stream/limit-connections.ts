import type { ChatSession } from '../chat-session';
import type { ChatStreamConnection } from './connection';

/**
 * Without HTTP/2, which many proxies do not support, browsers open at most six connections to a host. The
 * rest is needed for other requests, such as stopping an answer.
 */
const MAX_OPEN = 4;
const RESUME_AFTER_MS = 5000;

const opened = new WeakMap<ChatSession, ChatStreamConnection[]>();

/** Closes the connection of a chat in the background for a while; its stream is then resumed. */
function pauseConnection(session: ChatSession, { chatId }: ChatStreamConnection): void {
  const { streams, states, recovery } = session;
  streams.close(chatId);
  states.setSSEState(chatId, 'lost');
  setTimeout(() => {
    if (states.isBusy(chatId) && !streams.isOpen(chatId)) void recovery.recoverChatStream(chatId);
  }, RESUME_AFTER_MS);
}

/** Registers a new connection. If there are too many, pauses the oldest one in the background. */
export function limitConnections(session: ChatSession, added: ChatStreamConnection): void {
  const { streams, poll } = session;
  const others = (opened.get(session) ?? []).filter(
    (connection) => connection !== added && streams.connection(connection.chatId) === connection,
  );
  opened.set(session, [...others, added]);
  if (others.length < MAX_OPEN) return;
  const oldest = others.find(
    ({ chatId, turn }) =>
      turn.stage === 'accepted' && turn.sent?.mode !== 'replay' && !poll.isWatched(chatId),
  );
  if (oldest) pauseConnection(session, oldest);
}
