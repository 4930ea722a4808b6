/** Characters are made in portions: one call cannot take millions of arguments. */
const PORTION = 0x8000;

/** The bytes behind a base64 text; a text that is not base64 throws. */
export function base64ToUint8Array(base64: string): Uint8Array<ArrayBuffer> {
  if (typeof atob !== 'function') return new Uint8Array();
  return Uint8Array.from(atob(base64), (character) => character.charCodeAt(0));
}

export function arrayBufferToBase64(content: ArrayBuffer | Uint8Array): string {
  if (typeof btoa !== 'function') return '';
  const bytes = content instanceof Uint8Array ? content : new Uint8Array(content);
  let text = '';
  for (let start = 0; start < bytes.length; start += PORTION) {
    text += String.fromCharCode(...bytes.subarray(start, start + PORTION));
  }
  return btoa(text);
}
