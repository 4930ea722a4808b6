import { showInTurn, Toast } from '@/platform/toast';
import { boardBusyKey, type Board } from './state';

interface OpenBoard {
  board: Board;
  /** Key of the running action, empty if there is none. */
  runningKey: string;
}
/**
 * The open board of each user session, identified by its batch store, which all boards of the session share. A change of the
 * tab or a link with a filter opens a new board, even while an action of the previous one is running.
 */
const openBoards = new WeakMap<Board['batch'], OpenBoard>();

/** Returns the board that has replaced this one, or the same if it is still open. */
export const openBoardOf = (board: Board): Board => openBoards.get(board.batch)?.board ?? board;

/** Keys of the companies that are selected on the session's open board. */
export const selectedKeysOf = (batch: Board['batch']): ReadonlySet<string> =>
  new Set(openBoards.get(batch)?.board.store.getState().selected.keys());

/** Registers a board that opens. It takes over the action that its predecessor has started. */
export function registerBoard(board: Board): void {
  const runningKey = openBoards.get(board.batch)?.runningKey ?? '';
  openBoards.set(board.batch, { board, runningKey });
  board.store.setState({ busyKey: runningKey });
}

/** Stores the running action for boards that open before it ends. */
export function setRunningAction(board: Board, runningKey: string): void {
  openBoards.set(board.batch, { board, runningKey });
}

/**
 * Returns the handler for a button in a notice, which can outlive its board. If another action is running, the button
 * only shows the notice again.
 */
export const noticeButtonHandler = (board: Board, act: (board: Board) => unknown) => () => {
  const openBoard = openBoardOf(board);
  const { message } = Toast.getState();
  // A copy, because pressing the button closes the notice itself.
  if (message && boardBusyKey(openBoard)) showInTurn({ ...message });
  else act(openBoard);
};
