import type { ApiResult, FailedResult } from '@/core/http';
import { isSafeToRetry } from '@/core/http/read-before';
import { showGlobalErrorNotice, showGlobalToast } from '@/design/theme';
import { showInTurn, Toast } from '@/platform/toast';
import { isWorkflowNotReadyError, PAUSED_MAILBOX_SLUG } from '../../approval/not-ready';
import { boardBusyKey, nameOfAgent, type Board } from './state';

interface BoardAction<Data> {
  /** See `busy-key.ts`. */
  key: string;
  call: () => Promise<ApiResult<Data>>;
  successText: string | ((data: Data) => string);
  /** Called on success, before the board reloads. */
  onDone?: (board: Board) => void;
  /** "重试" after the current state could not be read. By default the same action. */
  onRetry?: (board: Board) => unknown;
  /** Error text for failures without their own. */
  fallback: string;
  /** Assistant whose settings to offer if the action fails for lack of a mailbox. */
  mailboxAgentId?: number | undefined;
  /** Action to offer in the error notice if the service refused for this `reason`. */
  prerequisite?: { reason: string; label: string; run: (board: Board) => unknown } | undefined;
}

/**
 * The open board of each user session, which its batch store identifies, and the key of the action that runs on it. The board may
 * have been replaced when the action ends: a change of the tab or a link with a filter opens a new one.
 */
const openBoards = new WeakMap<Board['batch'], { board: Board; runningKey: string }>();
const openBoardOf = (board: Board): Board => openBoards.get(board.batch)?.board ?? board;

/** Registers a board that opens. It takes over the action that its predecessor has started. */
export function registerBoard(board: Board): void {
  const runningKey = openBoards.get(board.batch)?.runningKey ?? '';
  openBoards.set(board.batch, { board, runningKey });
  board.store.setState({ busyKey: runningKey });
}

/**
 * The button of a notice, which outlives the board that has shown it. While another action runs, nothing can start, and the
 * notice is shown again.
 */
const onOpenBoard = (board: Board, act: (board: Board) => unknown) => () => {
  const openBoard = openBoardOf(board);
  const { message } = Toast.getState();
  if (message && boardBusyKey(openBoard)) showInTurn({ ...message });
  else act(openBoard);
};

/** Shows the failure. Returns a notice with a button, which works only once the board accepts actions again. */
function showFailure<Data>(
  board: Board,
  action: BoardAction<Data>,
  failure: FailedResult,
): (() => unknown) | undefined {
  const { fallback, mailboxAgentId, prerequisite } = action;
  const { store, getProps } = board;
  if (isSafeToRetry(failure)) {
    const onRetry = onOpenBoard(board, action.onRetry ?? ((latest) => runAction(latest, action)));
    return () => showGlobalErrorNotice(failure, { onRetry });
  }
  if (!isWorkflowNotReadyError(failure)) {
    showGlobalErrorNotice(failure, { fallback });
    return undefined;
  }
  if (prerequisite && failure.reason === prerequisite.reason) {
    const { label, run } = prerequisite;
    return () =>
      showGlobalToast(failure.error, 'warning', undefined, { label, onPress: onOpenBoard(board, run) });
  }
  // Keeps a dialog that the user has opened meanwhile.
  if (failure.reason === PAUSED_MAILBOX_SLUG && mailboxAgentId && !store.getState().dialog)
    store.setState({
      dialog: {
        kind: 'mailbox',
        agentId: mailboxAgentId,
        agentName: nameOfAgent(getProps(), mailboxAgentId),
      },
    });
  else showGlobalToast(failure.error, 'warning');
  return undefined;
}

/**
 * Runs an action on one company. The board reloads after a failure too: the action may be partly done, its response
 * may be lost, or the board may have been outdated.
 */
export async function runAction<Data>(board: Board, action: BoardAction<Data>): Promise<boolean> {
  if (boardBusyKey(board)) return false;
  const { key, successText, onDone } = action;
  board.store.setState({ busyKey: key });
  openBoards.set(board.batch, { board, runningKey: key });
  const result = await action.call();
  const openBoard = openBoardOf(board);
  openBoards.set(board.batch, { board: openBoard, runningKey: '' });
  const isDone = result.error === undefined;
  const showFollowUp = isDone ? undefined : showFailure(openBoard, action, result);
  if (isDone) {
    showGlobalToast(typeof successText === 'string' ? successText : successText(result.data), 'success');
    onDone?.(openBoard);
  }
  // All cards stay disabled until the board has reloaded.
  await openBoard.refresh();
  openBoard.store.setState({ busyKey: '' });
  showFollowUp?.();
  return isDone;
}
