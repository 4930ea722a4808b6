import { useEffect, useState } from 'react';
import { useCustomerStore } from '../store/store';
import type { Choice } from './choice';
import type { ChosenGroup } from './use-groups';

/** What narrowed the list that a phone has left for one of its companies. */
interface LeftList {
  choice: Choice;
  search: string;
  group: ChosenGroup | null;
}
const leftLists = new WeakMap<object, LeftList>();

/** After a company's page the same list is there again; after any other, all companies. */
export function useLeftList() {
  const store = useCustomerStore();
  const [before] = useState(() => leftLists.get(store));
  useEffect(() => void leftLists.delete(store), [store]);
  return { before, leave: (list: LeftList) => void leftLists.set(store, list) };
}
