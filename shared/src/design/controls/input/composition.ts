/**
 * Whether a key belongs to an input method, which is still putting a word together: Enter then picks the word and
 * a comma may be part of it, so neither may commit anything. Takes a DOM event or React's wrapper of one.
 */
export function isComposing(event: {
  keyCode: number;
  isComposing?: boolean;
  nativeEvent?: { isComposing?: boolean };
}): boolean {
  return event.isComposing === true || event.nativeEvent?.isComposing === true || event.keyCode === 229;
}

/** The field in which an input method is putting a word together. */
let writtenIn: HTMLElement | null = null;
export const noteWord = (field: HTMLElement | null): void => void (writtenIn = field);
/** A field may hold more than its owner knows. */
export const isWordWritten = (): boolean => writtenIn !== null && writtenIn === document.activeElement;

/** For a press that leaves the focus where it is: the word that is being written counts, as it does when the focus goes. */
export function finishWord(): void {
  const field = writtenIn;
  if (!field || field !== document.activeElement) return;
  field.blur();
  field.focus({ preventScroll: true });
}
