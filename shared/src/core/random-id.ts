/** Returns a random UUID, also on pages without a secure origin, where `crypto.randomUUID` is missing. */
export function randomUuid(): string {
  if (typeof crypto.randomUUID === 'function') return crypto.randomUUID();
  const bytes = crypto.getRandomValues(new Uint8Array(16));
  bytes[6] = ((bytes[6] ?? 0) & 0x0f) | 0x40;
  bytes[8] = ((bytes[8] ?? 0) & 0x3f) | 0x80;
  const hex = Array.from(bytes, (byte) => byte.toString(16).padStart(2, '0')).join('');
  return hex.replace(/^(.{8})(.{4})(.{4})(.{4})/, '$1-$2-$3-$4-');
}

export const randomBase36 = (length: number): string =>
  Math.random()
    .toString(36)
    .slice(2, 2 + length);

/** Returns lower-case letters and digits that cannot be guessed. */
export const secureBase36 = (length: number): string =>
  Array.from(crypto.getRandomValues(new Uint32Array(length)), (number) => (number % 36).toString(36)).join(
    '',
  );
