type Field = HTMLInputElement | HTMLTextAreaElement;

/** Sets the text of a controlled field. Uses the native setter, so that React handles it like user input. */
export function putText(field: Field, text: string, inputType: string): void {
  const kind = field instanceof HTMLInputElement ? HTMLInputElement : HTMLTextAreaElement;
  Object.getOwnPropertyDescriptor(kind.prototype, 'value')?.set?.call(field, text);
  field.dispatchEvent(new InputEvent('input', { bubbles: true, inputType }));
}

/** Replaces the text of a field as one undo step. */
export function replaceText(field: Field, text: string): void {
  const inputType = 'insertReplacementText';
  field.dispatchEvent(new InputEvent('beforeinput', { bubbles: true, inputType }));
  putText(field, text, inputType);
  field.setSelectionRange(text.length, text.length);
}
