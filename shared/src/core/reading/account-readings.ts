import { createContext } from 'react';
import type { QueryClient } from '@tanstack/query-core';

/** Everything that the screens of one user have read. `AccountScope` makes it, and empties it when that user goes. */
export class AccountReadings {
  /** Made with the first reading: the library comes late. */
  client?: QueryClient;

  empty(): void {
    // The screens leave in the same turn; what they leave behind is emptied with the rest.
    queueMicrotask(() => this.client?.clear());
  }
}

export const AccountReadingsContext = createContext(new AccountReadings());
