import { LATE_CHECK_MS, LATE_MS } from '@/core/http/lost-response';
import { pause } from '@/platform/pause';
import type { ChatSession } from '../chat-session';
import { isUnsent } from '../messages/unsent-messages';
import { confirmIfStored } from '../stream/settle-send';
import type { Turn } from '../stream/turn';
import type { ChatId } from '../types';

// Functions that read the stored messages several times, until these show what is wanted.

/** Delays before the attempts to read what the service may store late. */
export const READ_DELAYS_MS = [0, 3000, 10_000, 30_000];
/** A late message is lost after `LATE_MS`. While the service cannot be reached, that is checked for this long. */
const MAX_LATE_CHECK_MS = 10 * LATE_MS;

/**
 * Confirms the message if the stored ones contain it. The running answer alone does not prove that it has arrived:
 * it may belong to another message.
 */
export async function confirmWhenStored(session: ChatSession, chatId: ChatId): Promise<void> {
  const { turns, loader, messages } = session;
  const turn = turns.get(chatId);
  for (const delay of READ_DELAYS_MS) {
    await pause(delay);
    if (turns.get(chatId) !== turn) return;
    // Without an unsent message, another read has already replaced it by the stored copy.
    const mustRead = messages.read(chatId).some(isUnsent);
    if (!mustRead || (await loader.tryRefresh(chatId))) return confirmIfStored(session, chatId);
  }
}

/**
 * Waits until a late message has arrived or is lost, and returns whether it has arrived: sent again, it would be charged twice.
 * The turn stays "late" if the service cannot be reached.
 */
export async function arrivesLate(session: ChatSession, chatId: ChatId, turn: Turn): Promise<boolean> {
  const { loader, turns } = session;
  turn.stage = 'late';
  const isPending = () => turn.stage === 'late' && turns.get(chatId) === turn;
  for (let waited = LATE_CHECK_MS; waited <= MAX_LATE_CHECK_MS && isPending(); waited += LATE_CHECK_MS) {
    await pause(LATE_CHECK_MS);
    const isRead = await loader.tryRefresh(chatId, { hasTurnEnded: true });
    confirmIfStored(session, chatId);
    const isLost = isRead && waited >= LATE_MS;
    // It may now be sent again. Also ends this loop.
    if (isLost && isPending()) turn.stage = 'sending';
  }
  return turn.isAccepted && turns.get(chatId) === turn;
}

/** After a turn, reads until the service has stored the whole answer. */
export async function refreshAfterTurn(
  session: ChatSession,
  chatId: ChatId,
  delays = READ_DELAYS_MS,
): Promise<void> {
  const { loader, states, account } = session;
  const awaited = loader.awaitedAnswer(chatId);
  for (const [attempt, delay] of delays.entries()) {
    await pause(delay);
    // The next answer is running, even if its connection has just broken.
    if (states.isBusy(chatId) || session.account?.userId !== account?.userId) return;
    // Another read has found all of it, or a later answer is awaited.
    if (loader.awaitedAnswer(chatId) !== awaited) return;
    // The last attempt accepts an answer that is still shorter than the local one.
    if (attempt === delays.length - 1) loader.stopAwaitingStoredAnswer(chatId);
    const isRead = await loader.tryRefresh(chatId, { hasTurnEnded: true, onlyLastPage: true });
    if (isRead && !loader.awaitedAnswer(chatId)) return;
  }
}
