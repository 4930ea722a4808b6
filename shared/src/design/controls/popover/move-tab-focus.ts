import type { KeyboardEvent } from 'react';
import { tabStops } from '@/design/overlay';

/**
 * Floating content stands at the end of the page, far from its trigger, so the tab key is led by hand: from the
 * trigger into the content, and round within it. Says whether there was anything to go to.
 */
export function moveTabFocus(event: KeyboardEvent, content: HTMLElement | null): boolean {
  if (event.key !== 'Tab' || event.defaultPrevented || !content) return true;
  const stops = tabStops(content);
  if (stops.length === 0) return false;
  const active = document.activeElement;
  const end = event.shiftKey ? stops[0] : stops.at(-1);
  if (content.contains(active) && active !== end) return true;
  event.preventDefault();
  (event.shiftKey ? stops.at(-1) : stops[0])?.focus();
  return true;
}
