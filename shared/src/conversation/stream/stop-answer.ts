import { sendChange } from '@/core/http';
import { READ_TIMEOUT_MS } from '@/core/timeouts';
import type { ChatSession } from '../chat-session';
import type { ChatId } from '../types';

/** A message usually reaches the service within this time. */
const ARRIVAL_WAIT_MS = 300;
/** The maximum wait for a message on a slow connection. */
const MAX_ARRIVAL_WAIT_MS = 10_000;
/** After this time a stopped answer's stream has ended, or its connection is dead. */
const END_WAIT_MS = 3500;

const resolvesWithin = (milliseconds: number, work: Promise<void>): Promise<boolean> =>
  Promise.race([
    work.then(() => true),
    new Promise<boolean>((done) => setTimeout(() => done(false), milliseconds)),
  ]);

/** Returns whether the service stopped an answer; null if the request failed. */
async function requestStop(chatId: ChatId): Promise<boolean | null> {
  // Sent again, it could stop the next answer.
  const { data, error } = await sendChange<{ data?: { stopped?: boolean } }>(
    'POST',
    `/chats/${chatId}/stop`,
    null,
    'bestEffort',
    { timeoutMs: READ_TIMEOUT_MS },
  );
  return error === undefined ? data?.data?.stopped === true : null;
}

/**
 * Requests the stop, if possible after the message has arrived: a stop that comes first has no effect, and is requested again.
 */
async function requestStopAfterArrival({ streams }: ChatSession, chatId: ChatId): Promise<boolean | null> {
  const arrival = streams.whenArrived(chatId);
  const hasArrived = await resolvesWithin(ARRIVAL_WAIT_MS, arrival);
  const stopped = await requestStop(chatId);
  const mayHaveComeFirst = stopped === false && !hasArrived;
  return mayHaveComeFirst && (await resolvesWithin(MAX_ARRIVAL_WAIT_MS, arrival))
    ? requestStop(chatId)
    : stopped;
}

/** Stops the running answer. Returns true if the service stopped it; if the request fails, the answer continues. */
export async function stopAnswer(session: ChatSession, chatId: ChatId): Promise<boolean> {
  const { streams, recovery, states } = session;
  const request = requestStopAfterArrival(session, chatId);
  streams.stopRequests.set(String(chatId), request);
  const stopped = await request;
  if (stopped === null) return false;
  // The stream has already delivered the end. A recovery would make the chat busy again and block the next question.
  if (stopped && !states.isBusy(chatId)) return true;
  const connection = streams.connection(chatId);
  if (stopped && connection) {
    // The stream will deliver the end, unless its connection is dead.
    setTimeout(() => void connection.checkSilence(), END_WAIT_MS);
    return true;
  }
  // The end may have been lost with a connection; the stored messages contain it.
  await connection?.checkSilence();
  if (!streams.isOpen(chatId)) await recovery.recoverChatStream(chatId);
  return stopped;
}
