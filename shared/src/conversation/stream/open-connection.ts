import type { ChatSession } from '../chat-session';
import type { ChatStream } from './chat-streams';
import { ChatStreamConnection } from './connection';
import { ConnectionOutcome } from './connection-outcome';
import { limitConnections } from './limit-connections';
import { buildStreamRequest } from './stream-request';

/** Sends the request of a stream, unless that was stopped or replaced meanwhile. */
export async function openConnection(session: ChatSession, stream: ChatStream): Promise<void> {
  const { options, turn, lastEventId } = stream;
  const request = await buildStreamRequest(options, lastEventId);
  if (!session.streams.isCurrent(stream)) {
    console.info('[SSE] Stream start cancelled for chat', options.chatId);
    return;
  }
  const outcome = new ConnectionOutcome(session);
  stream.connection = new ChatStreamConnection(session, turn, options, request, lastEventId, outcome);
  limitConnections(session, stream.connection);
}
