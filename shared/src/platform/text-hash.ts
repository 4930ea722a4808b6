const FIRST_HASH = 5381;

/** A short fingerprint of a text: its length and a 32-bit hash. */
export function hashText(text: string): string {
  let hash = FIRST_HASH;
  for (let index = 0; index < text.length; index += 1) hash = (hash * 33 + text.charCodeAt(index)) | 0;
  return `${text.length}:${(hash >>> 0).toString(36)}`;
}
