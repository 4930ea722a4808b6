import { createStore, type StoreApi } from 'zustand';
import { useCustomerStore } from './store';

type Kept<Entry> = Readonly<Record<string, Entry | undefined>>;

/**
 * What is under way with single companies or people and outlives the screens that show it: forms half filled in, requests that
 * cost points. Gives the hook to its store. It goes with the user.
 */
export function defineKept<Entry>(): () => StoreApi<Kept<Entry>> {
  const known = new WeakMap<object, StoreApi<Kept<Entry>>>();
  return () => {
    const customers = useCustomerStore();
    let kept = known.get(customers);
    if (!kept) known.set(customers, (kept = createStore<Kept<Entry>>(() => ({}))));
    return kept;
  };
}
