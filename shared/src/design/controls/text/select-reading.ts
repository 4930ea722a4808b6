import { isEditableTarget } from '../input/is-editable-target';

/**
 * Ctrl+A in a report, a mail or an answer (`data-reading`) selects that text. A browser would take everything in the
 * window, and a pasted report would begin with the chat beside it.
 */
export function selectReadingAlone(): void {
  document.addEventListener('keydown', (event) => {
    const { key, ctrlKey, metaKey, altKey, shiftKey, target, defaultPrevented } = event;
    if (key.toLowerCase() !== 'a' || ctrlKey === metaKey || altKey || shiftKey) return;
    if (defaultPrevented || isEditableTarget(target)) return;
    const selection = getSelection();
    const pressed = selection?.anchorNode;
    const text = (pressed instanceof Element ? pressed : pressed?.parentElement)?.closest('[data-reading]');
    if (!text) return;
    event.preventDefault();
    selection?.selectAllChildren(text);
  });
}
