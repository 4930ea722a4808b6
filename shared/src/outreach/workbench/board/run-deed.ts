import { isUserReadableText, toUserMessage } from '@/core/errors';
import type { ApiResult } from '@/core/http';
import { isStateUnknown } from '@/core/http/read-before';
import { showGlobalErrorNotice, showGlobalToast } from '@/design/theme';
import { isWorkflowNotReadyError, PAUSED_MAILBOX_SLUG } from '../../approval/not-ready';
import { boardBusyKey, nameOfAgent, type Board } from './state';

export interface Deed<Result> {
  /** In the form of `busy-key.ts`. */
  key: string;
  call: () => Promise<Result>;
  /** What the user is told when it is done. */
  said: string | ((result: Result) => string);
  /** At once when it is done, before the board is read again. */
  onDone?: () => void;
  /** For a failure that has no text of its own. */
  fallback: string;
  /** Whose mailbox is missing, if that is why it was refused: the user is led to it. */
  mailboxOf?: number | undefined;
  /** What has to be done first when it was refused for this reason: the notice offers it. */
  first?: { reason: string; label: string; run: () => unknown } | undefined;
}

/** An answer that tells of a failure becomes an error, as the decisions about a plan have it. */
export async function mustSucceed<Data>(answer: Promise<ApiResult<Data>>): Promise<Data> {
  const result = await answer;
  // The failed answer itself knows its text.
  if (result.error !== undefined) throw result;
  return result.data;
}

type Offer = (() => unknown) | undefined;

/** Tells how it went. The offer is made once the board is free again. */
async function perform<Result>(board: Board, deed: Deed<Result>): Promise<{ isDone: boolean; offer: Offer }> {
  const { call, said, onDone } = deed;
  let isDone = false;
  try {
    const result = await call();
    isDone = true;
    showGlobalToast(typeof said === 'string' ? said : said(result), 'success');
    onDone?.();
    return { isDone, offer: undefined };
  } catch (error) {
    return { isDone, offer: tellFailure(board, deed, error) };
  }
}

function tellFailure<Result>(board: Board, deed: Deed<Result>, error: unknown): Offer {
  const { fallback, mailboxOf, first } = deed;
  const { store, host } = board;
  if (isStateUnknown(error))
    return () => showGlobalErrorNotice(error, { onRetry: () => runDeed(board, deed) });
  if (!isWorkflowNotReadyError(error)) {
    // The calls already word their failures; anything else is a fault of the client.
    const isWorded = error instanceof Error && isUserReadableText(error.message);
    const text = isWorded ? error.message : toUserMessage(error, { fallback }).message;
    showGlobalToast(text || fallback, 'error');
    return undefined;
  }
  if (first && error.reason === first.reason)
    return () =>
      showGlobalToast(error.message, 'warning', undefined, { label: first.label, onPress: first.run });
  // A dialog that the user has opened meanwhile stays.
  if (error.reason === PAUSED_MAILBOX_SLUG && mailboxOf && !store.getState().dialog)
    store.setState({
      dialog: { kind: 'mailbox', agentId: mailboxOf, agentName: nameOfAgent(host(), mailboxOf) },
    });
  else showGlobalToast(error.message, 'warning');
  return undefined;
}

/** What is being done, by the user's batches: these outlive the board. */
const atWork = new WeakMap<Board['batch'], { key: string; end: Promise<unknown> }>();

/** The buttons of all cards wait until the board shows what came of it. */
async function showOutcome({ store, refresh }: Board, key: string): Promise<void> {
  await refresh();
  if (store.getState().busyKey === key) store.setState({ busyKey: '' });
}

/** The user has left a board that was at work, and comes back: the new one waits for the same. */
export function joinDeed(board: Board): void {
  const deed = atWork.get(board.batch);
  if (!deed) return;
  board.store.setState({ busyKey: deed.key });
  void deed.end.then(() => showOutcome(board, deed.key));
}

/**
 * Does one thing with one company. The board is read after a failure, too: a part may be done, the answer alone may be lost, or
 * the board was out of date.
 */
export async function runDeed<Result>(board: Board, deed: Deed<Result>): Promise<boolean> {
  const { store, batch } = board;
  const { key } = deed;
  if (boardBusyKey(board)) return false;
  store.setState({ busyKey: key });
  const end = perform(board, deed);
  atWork.set(batch, { key, end });
  const { isDone, offer } = await end;
  atWork.delete(batch);
  await showOutcome(board, key);
  // Its button works only once the board is free again.
  offer?.();
  return isDone;
}
