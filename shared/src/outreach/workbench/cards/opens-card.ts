import type { MouseEvent } from 'react';

/** Whatever does something by itself. */
const OWN_PRESS =
  'button, a, input, textarea, label, [contenteditable=true], [role=button], [data-keeps-press]';

/** Whether a press was meant for the card, not for something in it, nor for a dialog, nor to choose text. */
export function opensCard({ target, currentTarget, defaultPrevented }: MouseEvent<HTMLElement>): boolean {
  if (defaultPrevented || !(target instanceof Element) || !currentTarget.contains(target)) return false;
  const inner = target.closest(OWN_PRESS);
  if (inner && currentTarget.contains(inner)) return false;
  const selection = getSelection();
  return !selection || selection.isCollapsed || !selection.containsNode(currentTarget, true);
}
