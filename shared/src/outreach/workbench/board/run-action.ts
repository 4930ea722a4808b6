import { isUserReadableText, toUserMessage } from '@/core/errors';
import type { ApiResult } from '@/core/http';
import { isStateUnknown } from '@/core/http/read-before';
import { showGlobalErrorNotice, showGlobalToast } from '@/design/theme';
import { isWorkflowNotReadyError, PAUSED_MAILBOX_SLUG } from '../../approval/not-ready';
import { boardBusyKey, nameOfAgent, type Board } from './state';

interface BoardAction<Result> {
  /** See `busy-key.ts`. */
  key: string;
  call: () => Promise<Result>;
  successText: string | ((result: Result) => string);
  /** Called on success, before the board reloads. */
  onDone?: () => void;
  /** "重试" after the current state could not be read. By default the same action. */
  onRetry?: () => unknown;
  /** Error text for failures without their own. */
  fallback: string;
  /** Assistant whose settings to offer if the action fails for lack of a mailbox. */
  mailboxAgentId?: number | undefined;
  /** Action to offer in the error notice if the service refused for this `reason`. */
  prerequisite?: { reason: string; label: string; run: () => unknown } | undefined;
}

/** Returns the data, or throws the failed result, as the approval functions do. */
export async function dataOrThrow<Data>(response: Promise<ApiResult<Data>>): Promise<Data> {
  const result = await response;
  // Thrown as it is, since the result carries its error text.
  if (result.error !== undefined) throw result;
  return result.data;
}

type FollowUpNotice = (() => unknown) | undefined;

/**
 * Runs the action and reports the outcome. `showFollowUp` shows a notice with a button, which works only once the board
 * accepts actions again.
 */
async function performAction<Result>(
  board: Board,
  action: BoardAction<Result>,
): Promise<{ isDone: boolean; showFollowUp: FollowUpNotice }> {
  const { call, successText, onDone } = action;
  let isDone = false;
  try {
    const result = await call();
    isDone = true;
    showGlobalToast(typeof successText === 'string' ? successText : successText(result), 'success');
    onDone?.();
    return { isDone, showFollowUp: undefined };
  } catch (error) {
    return { isDone, showFollowUp: showFailure(board, action, error) };
  }
}

function showFailure<Result>(board: Board, action: BoardAction<Result>, error: unknown): FollowUpNotice {
  const { fallback, mailboxAgentId, prerequisite, onRetry = () => runAction(board, action) } = action;
  const { store, getProps } = board;
  if (isStateUnknown(error)) return () => showGlobalErrorNotice(error, { onRetry });
  if (!isWorkflowNotReadyError(error)) {
    // Errors of our own calls have user-readable texts; anything else is a client bug.
    const hasUserText = error instanceof Error && isUserReadableText(error.message);
    const text = hasUserText ? error.message : toUserMessage(error, { fallback }).message;
    showGlobalToast(text || fallback, 'error');
    return undefined;
  }
  if (prerequisite && error.reason === prerequisite.reason)
    return () =>
      showGlobalToast(error.message, 'warning', undefined, {
        label: prerequisite.label,
        onPress: prerequisite.run,
      });
  // Keeps a dialog that the user has opened meanwhile.
  if (error.reason === PAUSED_MAILBOX_SLUG && mailboxAgentId && !store.getState().dialog)
    store.setState({
      dialog: {
        kind: 'mailbox',
        agentId: mailboxAgentId,
        agentName: nameOfAgent(getProps(), mailboxAgentId),
      },
    });
  else showGlobalToast(error.message, 'warning');
  return undefined;
}

/** Running actions by batch store, which outlives the board. */
const runningActions = new WeakMap<Board['batch'], { key: string; finished: Promise<unknown> }>();

/** All cards stay disabled until the board has reloaded. */
async function reloadAfterAction({ store, refresh }: Board, key: string): Promise<void> {
  await refresh();
  if (store.getState().busyKey === key) store.setState({ busyKey: '' });
}

/** Lets a reopened board wait for the action that its predecessor started. */
export function joinRunningAction(board: Board): void {
  const action = runningActions.get(board.batch);
  if (!action) return;
  board.store.setState({ busyKey: action.key });
  void action.finished.then(() => reloadAfterAction(board, action.key));
}

/**
 * Runs an action on one company. The board reloads after a failure too: the action may be partly done, its response
 * may be lost, or the board may have been outdated.
 */
export async function runAction<Result>(board: Board, action: BoardAction<Result>): Promise<boolean> {
  const { store, batch } = board;
  const { key } = action;
  if (boardBusyKey(board)) return false;
  store.setState({ busyKey: key });
  const finished = performAction(board, action);
  runningActions.set(batch, { key, finished });
  const { isDone, showFollowUp } = await finished;
  runningActions.delete(batch);
  await reloadAfterAction(board, key);
  showFollowUp?.();
  return isDone;
}
