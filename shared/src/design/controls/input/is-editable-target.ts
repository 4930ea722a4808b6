/** Keys pressed in a text field belong to its text. */
export const isEditableTarget = (target: EventTarget | null): boolean =>
  target instanceof HTMLElement &&
  (target.matches('input,textarea,[contenteditable]:not([contenteditable=false])') ||
    target.isContentEditable);
