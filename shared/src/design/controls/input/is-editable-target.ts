/** Whether an event comes from a text field; its keys then edit the text. */
export const isEditableTarget = (target: EventTarget | null): boolean =>
  target instanceof HTMLElement &&
  (target.matches('input,textarea,[contenteditable]:not([contenteditable=false])') ||
    target.isContentEditable);
