import { editErrorText } from '../error-texts';
import type { EditRole } from '../roles';
import { cancelTurn } from '../service';
import type { RoleStates } from './role-states';

/** Stops turns. The service can only stop a turn that has started. */
export interface TurnStopper {
  /** Stops the running turn, or the turn of the request that is being sent as soon as it has started. */
  stop(role: EditRole): Promise<void>;
  /** Stops a turn that has started after `stop` was called. */
  check(role: EditRole): void;
  /** Forgets a stop whose turn has not started. */
  forget(role: EditRole): void;
  /** The stop that is being sent. A new request waits for it, because it would be stopped too. */
  pendingStop(role: EditRole): Promise<unknown> | undefined;
}

export function createTurnStopper(states: RoleStates): TurnStopper {
  /** Roles whose next turn is stopped once it has started. */
  const waiting = new Set<EditRole>();
  /** The last stop of each role. */
  const stops = new Map<EditRole, Promise<unknown>>();

  async function stop(role: EditRole): Promise<void> {
    const { journal, sending } = states.stateOf(role);
    // `sending` ends shortly before the turn starts; in between there is no stop button.
    if (sending && !journal.running) {
      waiting.add(role);
      return;
    }
    const cancellation = cancelTurn(role);
    stops.set(role, cancellation);
    const response = await cancellation;
    if (!response.success) states.change(role, { error: editErrorText(response) });
  }
  return {
    stop,
    check(role) {
      if (states.stateOf(role).journal.running && waiting.delete(role)) void stop(role);
    },
    forget: (role) => void waiting.delete(role),
    pendingStop: (role) => stops.get(role),
  };
}
