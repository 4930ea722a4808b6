import { withRequest } from '../request/draft';
import { isOnItsWay, type SendTicket } from '../request/send-ticket';
import type { RoleStore } from './role-store';
import { createStartDeadlines } from './start-deadlines';

/**
 * The sent requests of a role that are not finished, as stored for all windows.
 * @param onDeadline called when the turn of a request should have started
 */
export function createTicketList(store: RoleStore, onDeadline: () => void) {
  const { role, storage } = store;
  const deadlines = createStartDeadlines(onDeadline);
  const read = (): readonly SendTicket[] => storage.readTickets(role);
  const without = (id: string) => read().filter((ticket) => ticket.id !== id);

  function write(tickets: readonly SendTicket[]): void {
    storage.writeTickets(role, tickets);
    showPending();
  }
  /** Shows the last request that the conversation does not contain yet, also one of another window. */
  function showPending(): void {
    const pendingRequest = read().findLast(isOnItsWay) ?? null;
    if (!pendingRequest && !store.state.pendingRequest) return;
    store.change({ pendingRequest });
  }
  function remove(id: string): void {
    deadlines.clear(id);
    write(without(id));
  }
  return {
    deadlines,
    read,
    find: (id: string) => read().find((ticket) => ticket.id === id),
    showPending,
    /** Stores a request as the last one. */
    add: (ticket: SendTicket): void => write([...without(ticket.id), ticket]),
    /** Changes a request, unless another window has removed it. */
    update: (id: string, part: Partial<SendTicket>): void =>
      write(read().map((ticket) => (ticket.id === id ? { ...ticket, ...part } : ticket))),
    remove,
    /**
     * Moves a request back to the text field.
     * @param mayRun the service may still carry it out. The draft lists it in `returned`, so that its text can be removed then.
     */
    returnToDraft(ticket: SendTicket, mayRun = true): void {
      remove(ticket.id);
      const { draft } = ticket;
      // A request sent again with additions can keep its id. It replaces its earlier version, which stays in `ticket.draft`.
      const others = (draft.returned ?? []).filter(({ id }) => id !== ticket.id);
      const request = mayRun ? { ...draft, returned: [ticket, ...others] } : draft;
      store.saveDraft(withRequest(store.state.draft, request));
    },
  };
}
export type TicketList = ReturnType<typeof createTicketList>;
