import type { KeyboardEvent } from 'react';
import { tabStops } from '@/design/overlay';
import { isComposing } from '../input/composition';

/**
 * Moves the focus on Tab from the trigger into the content and cycles within it; needed because a portal is at the end
 * of the document. Returns false if the content has no tab stops.
 */
export function moveTabFocus(event: KeyboardEvent, content: HTMLElement | null): boolean {
  if (event.key !== 'Tab' || event.defaultPrevented || isComposing(event) || !content) return true;
  const stops = tabStops(content);
  if (stops.length === 0) return false;
  const active = document.activeElement;
  const end = event.shiftKey ? stops[0] : stops.at(-1);
  if (content.contains(active) && active !== end) return true;
  event.preventDefault();
  (event.shiftKey ? stops.at(-1) : stops[0])?.focus();
  return true;
}
