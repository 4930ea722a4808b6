import type { ApiResult, FailedResult } from '@/core/http';
import { isSafeToRetry } from '@/core/http/read-before-action';
import { showGlobalErrorNotice, showGlobalToast } from '@/design/theme';
import { pause, TIME_TO_NOTICE_MS } from '@/platform/pause';
import {
  isWorkflowNotReadyError,
  PAUSED_MAILBOX_SLUG,
  type WorkflowNotReadyError,
} from '../../approval/not-ready';
import { busyKeys } from './busy-key';
import { noticeButtonHandler, openBoardOf, setRunningAction } from './open-board';
import { boardBusyKey, nameOfAgent, type Board } from './state';

interface BoardAction<Data> {
  /** See `busy-key.ts`. */
  key: string;
  call: () => Promise<ApiResult<Data>>;
  successText: string | ((data: Data) => string);
  /** Called on success, before the board reloads. */
  onDone?: (board: Board) => void;
  /**
   * "重试" after the current state could not be read. By default the same action. Null if a dialog with the user's input stays open,
   * where he repeats or cancels it.
   */
  onRetry?: ((board: Board) => unknown) | null;
  /** Error text for failures without their own. */
  fallback: string;
  /** Assistant whose settings to offer if the action fails for lack of a mailbox. */
  mailboxAgentId?: number | undefined;
  /** Button in the notice if the service refuses the action for this `reason`. */
  refusalButton?: { reason: string; label: string; run: (board: Board) => unknown } | undefined;
}

/** Shows why the service refused an action. If no mailbox is connected, opens the dialog for connecting one instead. */
function showRefusal(
  { store, getProps }: Board,
  { error, reason }: WorkflowNotReadyError,
  agentId: number | undefined,
): void {
  // Keeps a dialog that the user has opened meanwhile.
  if (reason !== PAUSED_MAILBOX_SLUG || !agentId || store.getState().dialog)
    return showGlobalToast(error, 'warning');
  const agentName = nameOfAgent(getProps(), agentId);
  store.setState({ dialog: { kind: 'mailbox', agentId, agentName } });
}

interface FailureNotice {
  show: () => void;
  /** Its button works only once the board has reloaded. */
  hasButton: boolean;
}

function noticeOf<Data>(board: Board, action: BoardAction<Data>, failure: FailedResult): FailureNotice {
  const { fallback, mailboxAgentId, refusalButton } = action;
  if (isSafeToRetry(failure) && action.onRetry !== null) {
    const retry = action.onRetry ?? ((openBoard: Board) => runAction(openBoard, action));
    const onRetry = noticeButtonHandler(board, retry);
    return { hasButton: true, show: () => showGlobalErrorNotice(failure, { onRetry }) };
  }
  if (!isWorkflowNotReadyError(failure))
    return { hasButton: false, show: () => showGlobalErrorNotice(failure, { fallback }) };
  if (refusalButton && failure.reason === refusalButton.reason) {
    const button = { label: refusalButton.label, onPress: noticeButtonHandler(board, refusalButton.run) };
    return { hasButton: true, show: () => showGlobalToast(failure.error, 'warning', undefined, button) };
  }
  return { hasButton: false, show: () => showRefusal(board, failure, mailboxAgentId) };
}

/**
 * Runs an action on one company. The board reloads after a failure too: the action may be partly done, its response
 * may be lost, or the board may have been outdated.
 */
export async function runAction<Data>(board: Board, action: BoardAction<Data>): Promise<boolean> {
  if (boardBusyKey(board)) return false;
  const { key, successText, onDone } = action;
  board.store.setState({ busyKey: key });
  setRunningAction(board, key);
  const result = await action.call();
  const openBoard = openBoardOf(board);
  setRunningAction(openBoard, '');
  // All cards stay disabled until the board has reloaded.
  const release = () => openBoard.store.setState({ busyKey: '' });
  if (result.error === undefined) {
    showGlobalToast(typeof successText === 'string' ? successText : successText(result.data), 'success');
    onDone?.(openBoard);
    await openBoard.refresh();
    release();
    return true;
  }
  const { show, hasButton } = noticeOf(openBoard, action, result);
  if (!hasButton) show();
  await openBoard.refresh();
  // A dialog that stays open, or the notice's button, can repeat the action at once.
  if (!hasButton && action.onRetry !== null) {
    openBoard.store.setState({ busyKey: busyKeys.hasChanged });
    await pause(TIME_TO_NOTICE_MS);
  }
  release();
  if (hasButton) show();
  return false;
}
