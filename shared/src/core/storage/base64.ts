/**
 * Encodes a text as Base64. A text that cannot be converted is returned unchanged, here and in
 * `decryptValue`.
 */
export function encryptValue(text: string): string {
  try {
    return btoa(text);
  } catch (failure) {
    console.warn('Failed to encrypt value:', failure);
    return text;
  }
}

export function decryptValue(text: string): string {
  try {
    return atob(text);
  } catch (failure) {
    console.warn('Failed to decrypt value:', failure);
    return text;
  }
}
