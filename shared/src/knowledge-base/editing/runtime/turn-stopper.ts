import { editErrorText } from '../error-texts';
import { cancelTurn } from '../service';
import type { RoleStore } from './role-store';

/**
 * Stops turns. The service can only stop the turn that is running. If the user stops a request before its turn has started, the stop
 * is pending until then.
 */
export interface TurnStopper {
  stop(): Promise<void>;
  /** Runs a pending stop if its turn has started. Called on each update. */
  runPendingStop(): void;
  dropPendingStop(): void;
  /** Resolves once the service has answered the last stop. */
  afterLastStop(): Promise<unknown>;
}

export function createTurnStopper(store: RoleStore): TurnStopper {
  let isStopPending = false;
  let lastStop: Promise<unknown> = Promise.resolve();

  async function stop(): Promise<void> {
    const { journal, sending } = store.state;
    // A request that is still being sent has no turn to stop yet; that is stopped as soon as it runs.
    if (sending && !journal.running) {
      isStopPending = true;
      return;
    }
    store.change({ error: '' });
    const cancellation = cancelTurn(store.role);
    lastStop = cancellation;
    const response = await cancellation;
    if (!response.success) store.change({ error: editErrorText(response) });
  }
  return {
    stop,
    runPendingStop() {
      if (!isStopPending || !store.state.journal.running) return;
      isStopPending = false;
      void stop();
    },
    dropPendingStop: () => {
      isStopPending = false;
    },
    afterLastStop: () => lastStop,
  };
}
