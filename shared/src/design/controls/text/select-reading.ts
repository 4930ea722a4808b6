import { isEditableTarget } from '../input/is-editable-target';

/**
 * Limits Ctrl+A to the report, mail or answer (`data-select-all`) that contains the caret. The browser would select the
 * whole window, and a copied report would start with the chat beside it.
 */
export function selectReadingAlone(): void {
  document.addEventListener('keydown', (event) => {
    const { key, ctrlKey, metaKey, altKey, shiftKey, target, defaultPrevented } = event;
    if (key.toLowerCase() !== 'a' || ctrlKey === metaKey || altKey || shiftKey) return;
    if (defaultPrevented || isEditableTarget(target)) return;
    const selection = getSelection();
    const anchor = selection?.anchorNode;
    const text = (anchor instanceof Element ? anchor : anchor?.parentElement)?.closest('[data-select-all]');
    if (!text) return;
    event.preventDefault();
    selection?.selectAllChildren(text);
  });
}
