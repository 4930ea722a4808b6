/**
 * Whether a key event belongs to an input method (IME) that is composing text. Enter then selects a candidate and a
 * comma may be part of the text, so neither may submit anything. Accepts DOM and React events.
 */
export function isComposing(event: {
  keyCode: number;
  isComposing?: boolean;
  nativeEvent?: { isComposing?: boolean };
}): boolean {
  return event.isComposing === true || event.nativeEvent?.isComposing === true || event.keyCode === 229;
}

/** The field with an open composition. */
let composingField: HTMLElement | null = null;
export const setComposingField = (field: HTMLElement | null): void => void (composingField = field);
/** Whether the focused field contains composed text that was not reported to `onChangeText` yet. */
export const hasOpenComposition = (): boolean =>
  composingField !== null && composingField === document.activeElement;

/** Commits an open composition, as blur does; for buttons that leave the focus in the field. */
export function commitComposition(): void {
  const field = composingField;
  if (!field || field !== document.activeElement) return;
  field.blur();
  field.focus({ preventScroll: true });
}
