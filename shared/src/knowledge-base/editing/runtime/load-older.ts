import type { KbFailure } from '../../api/result';
import { prependHistory } from '../journal/apply-frame';
import { isLastTurnCut } from '../journal/journal';
import { readOlder } from '../service';
import type { RoleStore } from './role-store';

/** Loads older entries of the log, at least back to the start of its last turn. Resolves to a failure or null. */
export async function loadOlder(store: RoleStore): Promise<KbFailure | null> {
  const { journal, loadingOlder } = store.state;
  if (!journal.hasMore || loadingOlder) return null;
  store.change({ loadingOlder: true });
  const response = await readOlder(store.role, journal.cursor, journal.oldestSeq);
  store.change({ loadingOlder: false });
  if (!response.success) return response;
  const current = store.state.journal;
  if (current.sessionId !== journal.sessionId) return null;
  const next = prependHistory(current, response.data);
  store.change({ journal: next });
  // A response without messages would be repeated forever.
  return isLastTurnCut(next) && next.oldestSeq !== journal.oldestSeq ? loadOlder(store) : null;
}
