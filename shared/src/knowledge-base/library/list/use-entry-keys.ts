import type { KeyboardEvent, RefObject } from 'react';
import { useOneTabStop } from '@/design/controls/group';

/** Arrow up and down move between the same control of different entries, or to the checkbox if it is missing. */
const CONTROLS = ['input', '[data-opens-row]', '[data-star]', '[aria-haspopup=menu]'];

/** Makes the list a single tab stop, with arrow keys within and between entries. */
export function useEntryKeys(box: RefObject<HTMLElement | null>) {
  const keys = useOneTabStop(box);
  return {
    ...keys,
    onKeyDown(event: KeyboardEvent<HTMLElement>) {
      // Already handled by a menu's button.
      if (event.defaultPrevented) return;
      const target = event.target as HTMLElement;
      const entry = target.closest<HTMLElement>('[data-entry]');
      const step = { ArrowUp: -1, ArrowDown: 1 }[event.key];
      if (!entry || !step) return keys.onKeyDown(event);
      event.preventDefault();
      const entries = [...(box.current?.querySelectorAll<HTMLElement>('[data-entry]') ?? [])];
      const next = entries[entries.indexOf(entry) + step];
      const selector = CONTROLS.find((candidate) => target.matches(candidate));
      const control =
        (selector && next?.querySelector<HTMLElement>(selector)) || next?.querySelector<HTMLElement>('input');
      control?.focus();
    },
  };
}
