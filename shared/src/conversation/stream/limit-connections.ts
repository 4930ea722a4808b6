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

/** Whether nobody is waiting for the connection: the message's sender, the user who sees the chat, or the first-use tour. */
const canPause = ({ poll }: ChatSession, { chatId, turn }: ChatStreamConnection): boolean =>
  turn.stage === 'accepted' && !poll.isWatched(chatId) && turn.sent?.mode !== 'replay';

/** Registers a new connection. If there are too many, pauses the oldest one in the background. */
export function limitConnections(session: ChatSession, added: ChatStreamConnection): void {
  const { streams } = session;
  const others = (opened.get(session) ?? []).filter(
    (connection) => connection !== added && streams.connection(connection.chatId) === connection,
  );
  opened.set(session, [...others, added]);
  if (others.length < MAX_OPEN) return;
  const oldest = others.find((connection) => canPause(session, connection));
  if (oldest) pauseConnection(session, oldest);
}
