import type { KeyboardEvent, RefObject } from 'react';
import { useOneTabStop } from '@/design/controls/group';

/** The controls that every entry has: up and down lead from one to its like. */
const LIKE = ['input', '[data-opens-row]', '[data-star]', '[aria-haspopup=menu]'];

/** Entries with several controls each are one stop of the tab key. */
export function useEntryKeys(box: RefObject<HTMLElement | null>) {
  const keys = useOneTabStop(box);
  return {
    ...keys,
    onKeyDown(event: KeyboardEvent<HTMLElement>) {
      // The button of a menu has opened it.
      if (event.defaultPrevented) return;
      const target = event.target as HTMLElement;
      const entry = target.closest<HTMLElement>('[data-entry]');
      const step = { ArrowUp: -1, ArrowDown: 1 }[event.key];
      if (!entry || !step) return keys.onKeyDown(event);
      event.preventDefault();
      const entries = [...(box.current?.querySelectorAll<HTMLElement>('[data-entry]') ?? [])];
      const next = entries[entries.indexOf(entry) + step];
      const like = LIKE.find((selector) => target.matches(selector));
      const control =
        (like && next?.querySelector<HTMLElement>(like)) || next?.querySelector<HTMLElement>('input');
      control?.focus();
    },
  };
}
