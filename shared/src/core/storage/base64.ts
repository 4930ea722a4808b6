/**
 * Encodes a text as Base64. A text that cannot be converted is returned unchanged, here and in
 * `decryptValue`.
 */
export function encryptValue(text: string): string {
  try {
    return btoa(text);
  } catch (error) {
    console.warn('Failed to encrypt value:', error);
    return text;
  }
}

export function decryptValue(text: string): string {
  try {
    return atob(text);
  } catch (error) {
    console.warn('Failed to decrypt value:', error);
    return text;
  }
}
