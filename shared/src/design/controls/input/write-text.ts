type Field = HTMLInputElement | HTMLTextAreaElement;

/** Through the element's own setter: React takes it for something the user has written. */
export function putText(field: Field, text: string, inputType: string): void {
  const kind = field instanceof HTMLInputElement ? HTMLInputElement : HTMLTextAreaElement;
  Object.getOwnPropertyDescriptor(kind.prototype, 'value')?.set?.call(field, text);
  field.dispatchEvent(new InputEvent('input', { bubbles: true, inputType }));
}

/** Writes over what stands in a field, so that it can be undone like typing. */
export function replaceText(field: Field, text: string): void {
  const inputType = 'insertReplacementText';
  field.dispatchEvent(new InputEvent('beforeinput', { bubbles: true, inputType }));
  putText(field, text, inputType);
  field.setSelectionRange(text.length, text.length);
}
