/**
 * Remembers what is selected at a press. The returned function reads which of it still is. For actions that wait before they send, or
 * that a notice offers again: what the user has deselected meanwhile must not be sent, nor what was added after the press.
 */
export function rememberSelection<Id>(read: () => readonly Id[]): () => Id[] {
  const atPress = read();
  return () => {
    const selected = new Set(read());
    return atPress.filter((id) => selected.has(id));
  };
}
