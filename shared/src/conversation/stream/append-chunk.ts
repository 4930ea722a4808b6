/**
 * Appends a piece of text. Pieces with an event id are told apart by it and are added unchanged; only one without
 * may have been sent before, so that what it repeats of the text's end is left out.
 */
export function appendBufferedChunkText(current: string, chunk: string, eventId?: string | null): string {
  if (!chunk) return current;
  if (!current || eventId) return current + chunk;
  for (let length = Math.min(current.length, chunk.length); length > 0; length--) {
    if (current.endsWith(chunk.slice(0, length))) return current + chunk.slice(length);
  }
  return current + chunk;
}
