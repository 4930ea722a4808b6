import { useEffect, useState } from 'react';
import { getScreenInfo, useIsPhone } from '@/design/theme';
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
/** Of the page on show. Narrow windows have another frame, in which the page is drawn anew. */
const shownLists = new WeakMap<object, LeftList>();

/** After a company's page the same list is there again; after any other, all companies. */
export function useLeftList() {
  const store = useCustomerStore();
  const [before] = useState(() => leftLists.get(store) ?? shownLists.get(store));
  useEffect(() => void leftLists.delete(store), [store]);
  return { before, leave: (list: LeftList) => void leftLists.set(store, list) };
}

/** Keeps the list narrowed while the window becomes a phone's, or wide again. */
export function useShownList(list: LeftList): void {
  const store = useCustomerStore();
  const isPhone = useIsPhone();
  useEffect(() => void shownLists.set(store, list));
  useEffect(
    () => () => {
      const isOtherFrame = getScreenInfo(window.innerWidth, window.innerHeight).isMobileWeb !== isPhone;
      if (!isOtherFrame) shownLists.delete(store);
    },
    [store, isPhone],
  );
}
