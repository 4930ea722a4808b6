import { createStore, type StoreApi } from 'zustand';
import { onceFor } from '@/platform/once-for';
import { useCustomerStore } from './store';

type Kept<Entry> = Readonly<Record<string, Entry | undefined>>;

/**
 * What is under way with single companies or people and outlives the screens that show it: forms half filled in, requests that
 * cost points. Gives the hook to its store. It goes with the user.
 */
export function defineKept<Entry>(): () => StoreApi<Kept<Entry>> {
  const keptOf = onceFor((_customers: object) => createStore<Kept<Entry>>(() => ({})));
  return () => keptOf(useCustomerStore());
}
