const INTERACTIVE =
  'a, button, input, textarea, select, summary, video, audio, [role=button], [role=link], [role=checkbox], ' +
  '[role=radio], [role=dialog], [role=toolbar], [contenteditable=true]';

/**
 * Returns true for a press on the row itself: not on a control inside it, in a dialog opened from it, or at
 * the end of a text selection.
 */
export function isPressOnRow(target: EventTarget, row: HTMLElement): boolean {
  if (!(target instanceof Element) || !row.contains(target)) return false;
  const pressed = target.closest(INTERACTIVE);
  if (pressed && pressed !== row && row.contains(pressed)) return false;
  return window.getSelection()?.isCollapsed !== false;
}
