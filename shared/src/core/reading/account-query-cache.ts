import { createContext } from 'react';
import type { QueryClient } from '@tanstack/query-core';

/**
 * The cache of everything that one user's screens have read. `AccountScope` creates it, and clears it when
 * the user changes.
 */
export class AccountQueryCache {
  /** Created by the first reading, since the query library is loaded on demand. */
  client?: QueryClient;

  clear(): void {
    // Screens unmount in the same tick; what they leave in the cache is cleared too.
    queueMicrotask(() => this.client?.clear());
  }
}

export const AccountQueryCacheContext = createContext(new AccountQueryCache());
