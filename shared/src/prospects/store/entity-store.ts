import { createStore, type StoreApi } from 'zustand';
import { onceFor } from '@/platform/once-for';
import { useCustomerStore } from './store';

type Entries<Entry> = Readonly<Record<string, Entry | undefined>>;

/**
 * Defines a store for pending work on individual companies or contacts, such as an unfinished form or a paid request.
 * It outlives the screens and is discarded when the user changes. Returns the hook for the store.
 */
export function defineEntityStore<Entry>(): () => StoreApi<Entries<Entry>> {
  const storeFor = onceFor((_customers: object) => createStore<Entries<Entry>>(() => ({})));
  return () => storeFor(useCustomerStore());
}
