import { showInTurn, Toast } from '@/platform/toast';
import { boardBusyKey, type Board } from './state';

/**
 * The open board of each user session, and the key of the running action. A change of the tab or a link with a filter opens
 * a new board, also while an action runs. All boards of a session share their batch store, which therefore identifies it.
 */
const openBoards = new WeakMap<Board['batch'], { board: Board; runningKey: string }>();

/** Returns the board that has replaced this one, or the same if it is still open. */
export const openBoardOf = (board: Board): Board => openBoards.get(board.batch)?.board ?? board;

/** Registers a board that opens. It takes over the action that its predecessor has started. */
export function registerBoard(board: Board): void {
  const runningKey = openBoards.get(board.batch)?.runningKey ?? '';
  openBoards.set(board.batch, { board, runningKey });
  board.store.setState({ busyKey: runningKey });
}

/** Stores the running action for boards that open before it ends. */
export const setRunningAction = (board: Board, runningKey: string): void =>
  void openBoards.set(board.batch, { board, runningKey });

/**
 * Returns the handler for a button in a notice, which can outlive its board. If another action is running, the button
 * only shows the notice again.
 */
export const noticeButtonHandler = (board: Board, act: (board: Board) => unknown) => () => {
  const openBoard = openBoardOf(board);
  const { message } = Toast.getState();
  if (message && boardBusyKey(openBoard)) showInTurn({ ...message });
  else act(openBoard);
};
