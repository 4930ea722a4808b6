import { withRequest } from '../request/draft';
import type { SendTicket } from '../request/send-ticket';
import type { EditRole } from '../roles';
import type { RoleStates } from './role-states';
import { createStartDeadlines } from './start-deadlines';

/**
 * The sent requests that are not finished, as stored for all windows.
 * @param onDeadline called when the turn of a request should have started
 */
export function createTicketList(states: RoleStates, onDeadline: (role: EditRole) => void) {
  const { storage } = states;
  const deadlines = createStartDeadlines(onDeadline);
  const read = (role: EditRole): readonly SendTicket[] => storage.readTickets(role);
  const without = (role: EditRole, id: string) => read(role).filter((ticket) => ticket.id !== id);

  function remove(role: EditRole, id: string): void {
    deadlines.clear(id);
    storage.writeTickets(role, without(role, id));
  }
  return {
    deadlines,
    read,
    find: (role: EditRole, id: string) => read(role).find((ticket) => ticket.id === id),
    /** Stores a request as the last one. */
    add: (role: EditRole, ticket: SendTicket): void =>
      storage.writeTickets(role, [...without(role, ticket.id), ticket]),
    /** Stores the new state of a request, unless another window has removed it. */
    update: (role: EditRole, next: SendTicket): void =>
      storage.writeTickets(
        role,
        read(role).map((ticket) => (ticket.id === next.id ? next : ticket)),
      ),
    remove,
    /** @param mayAppear the service may still carry it out */
    returnToDraft(role: EditRole, ticket: SendTicket, mayAppear = true): void {
      remove(role, ticket.id);
      const { draft } = ticket;
      const others = (draft.returned ?? []).filter(({ id }) => id !== ticket.id);
      const request = mayAppear ? { ...draft, returned: [ticket, ...others] } : draft;
      states.saveDraft(role, withRequest(states.stateOf(role).draft, request));
    },
  };
}
export type TicketList = ReturnType<typeof createTicketList>;
