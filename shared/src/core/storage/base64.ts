/** Encodes a text. Both functions return a text that cannot be converted unchanged. */
export function encodeBase64(text: string): string {
  try {
    return btoa(text);
  } catch (error) {
    console.warn('Failed to encrypt value:', error);
    return text;
  }
}

export function decodeBase64(text: string): string {
  try {
    return atob(text);
  } catch (error) {
    console.warn('Failed to decrypt value:', error);
    return text;
  }
}
