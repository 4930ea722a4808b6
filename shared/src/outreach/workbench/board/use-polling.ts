import { useEffect } from 'react';
import { useAuthContext } from '@/core/auth';
import { useCrossPlatformEvent } from '@/platform/events';
import { subscribeOutreachAccountsChanged } from '../../accounts/accounts-changed';
import { OUTREACH_POOL_REFRESH_EVENT } from '../../events';
import { useBatchRun } from './BatchRunProvider';
import { useBoard, useBoardState } from './board-context';
import type { BoardDialog } from './dialog';

/** Dialogs whose input refers to the companies as displayed; no polling while one is open. */
const BUSY_DIALOGS: readonly (BoardDialog['kind'] | undefined)[] = ['filter', 'takeover', 'return', 'add'];

/**
 * Keeps the board current: polls it while the window is visible and the board idle, and reloads it after events. Pauses
 * without a session, since a request would open the sign-in dialog.
 */
export function usePolling(everyMs: number, hasAgents: boolean): void {
  const board = useBoard();
  const isSignedIn = useAuthContext((state) => state.isAuthenticated);
  const isBatchRunning = useBatchRun((state) => state.isRunning);
  const isBusy = useBoardState(
    ({ load, busyKey, dialog }) => load !== null || busyKey !== '' || BUSY_DIALOGS.includes(dialog?.kind),
  );
  const isOff = !isSignedIn || !hasAgents || isBusy || isBatchRunning;
  useEffect(() => {
    if (isOff) return;
    const poll = () => {
      if (!document.hidden) void board.poll();
    };
    const timer = setInterval(poll, everyMs);
    document.addEventListener('visibilitychange', poll);
    return () => {
      clearInterval(timer);
      document.removeEventListener('visibilitychange', poll);
    };
  }, [board, everyMs, isOff]);
  // Reloads after a new sign-in. A board that has just opened is loading already.
  useEffect(() => {
    if (isSignedIn && board.store.getState().load === null) void board.refresh();
  }, [board, isSignedIn]);
  useCrossPlatformEvent(OUTREACH_POOL_REFRESH_EVENT, () => void board.refresh());
  // The board shows which assistants have no mailbox.
  useEffect(() => subscribeOutreachAccountsChanged(() => void board.refresh()), [board]);
}
