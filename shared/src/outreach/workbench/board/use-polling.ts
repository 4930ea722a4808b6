import { useEffect } from 'react';
import { useAuthContext } from '@/core/auth';
import { useCrossPlatformEvent } from '@/platform/events';
import { subscribeOutreachAccountsChanged } from '../../accounts/accounts-changed';
import { OUTREACH_POOL_REFRESH_EVENT } from '../../events';
import { useBatchRun } from './BatchRunProvider';
import { useBoard, useBoardState } from './board-context';
import type { BoardDialog } from './dialog';

/** What the user fills in here is about the companies as they are shown. */
const BUSY_DIALOGS: readonly (BoardDialog['kind'] | undefined)[] = ['filter', 'takeover', 'return', 'add'];

/** Reads the board again and again, unless it is at work or nobody looks; without a session that would ask for a sign-in. */
export function usePolling(everyMs: number, hasAgents: boolean): void {
  const board = useBoard();
  const isSignedIn = useAuthContext((state) => state.isAuthenticated);
  const isBatchRunning = useBatchRun((state) => state.isRunning);
  const isBusy = useBoardState(
    ({ load, busyKey, dialog }) => load !== null || busyKey !== '' || BUSY_DIALOGS.includes(dialog?.kind),
  );
  const query = useBoardState((state) => state.query);
  const isOff = !isSignedIn || !hasAgents || isBusy || isBatchRunning;
  useEffect(() => {
    if (isOff) return;
    const look = () => {
      if (!document.hidden) void board.load('background');
    };
    const timer = setInterval(look, everyMs);
    document.addEventListener('visibilitychange', look);
    return () => {
      clearInterval(timer);
      document.removeEventListener('visibilitychange', look);
    };
  }, [board, everyMs, isOff, query]);
  // Under the login gate the board has grown old. One that has just opened is reading already.
  useEffect(() => {
    if (isSignedIn && board.store.getState().load === null) void board.refresh();
  }, [board, isSignedIn]);
  useCrossPlatformEvent(OUTREACH_POOL_REFRESH_EVENT, () => void board.refresh());
  // It names the assistants that have no mailbox.
  useEffect(() => subscribeOutreachAccountsChanged(() => void board.refresh()), [board]);
}
