import { editErrorText } from '../error-texts';
import { cancelTurn } from '../service';
import type { RoleStore } from './role-store';

/** Stops turns. The service can only stop a turn that has started. */
export interface TurnStopper {
  /** Stops the running turn, or the turn of the request that is being sent as soon as it has started. */
  stop(): Promise<void>;
  /** Stops the turn that `stop` was called for, once it has started. Called on each update. */
  runPendingStop(): void;
  /** Forgets a stop whose turn has not started. */
  dropPendingStop(): void;
  /** Resolves after the last stop. A new request waits for it, because it would be stopped too. */
  afterLastStop(): Promise<unknown>;
}

export function createTurnStopper(store: RoleStore): TurnStopper {
  let isStopPending = false;
  let lastStop: Promise<unknown> = Promise.resolve();

  async function stop(): Promise<void> {
    const { journal, sending } = store.state;
    // Not called between the end of `sending` and the start of the turn, since there is no stop button then.
    if (sending && !journal.running) {
      isStopPending = true;
      return;
    }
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
