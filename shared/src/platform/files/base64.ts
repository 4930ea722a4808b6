/** Bytes to convert at once; a function call cannot have millions of arguments. */
const CHUNK_SIZE = 0x8000;

/** Decodes base64; throws if the text is invalid. */
export function base64ToUint8Array(base64: string): Uint8Array<ArrayBuffer> {
  if (typeof atob !== 'function') return new Uint8Array();
  return Uint8Array.from(atob(base64), (character) => character.charCodeAt(0));
}

export function arrayBufferToBase64(content: ArrayBuffer | Uint8Array): string {
  if (typeof btoa !== 'function') return '';
  const bytes = content instanceof Uint8Array ? content : new Uint8Array(content);
  let text = '';
  for (let start = 0; start < bytes.length; start += CHUNK_SIZE) {
    text += String.fromCharCode(...bytes.subarray(start, start + CHUNK_SIZE));
  }
  return btoa(text);
}
