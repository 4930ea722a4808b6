/** Base64 both ways; a text that does not fit comes back as it is. */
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
