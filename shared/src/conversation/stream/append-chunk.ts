/**
 * Appends a chunk of text. Chunks without an event id may have been sent before, so text that they repeat
 * from the end of `current` is skipped.
 */
export function appendBufferedChunkText(current: string, chunk: string, eventId?: string | null): string {
  if (!chunk) return current;
  if (!current || eventId) return current + chunk;
  for (let length = Math.min(current.length, chunk.length); length > 0; length--) {
    if (current.endsWith(chunk.slice(0, length))) return current + chunk.slice(length);
  }
  return current + chunk;
}
