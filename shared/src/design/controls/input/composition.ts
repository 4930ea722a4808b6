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
