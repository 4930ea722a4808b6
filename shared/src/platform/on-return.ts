const RETURNS = ['focus', 'online'] as const;

/**
 * Calls `look` when the user comes back to the window, or the machine has woken up: people and other devices may have
 * changed things meanwhile. Gives the way to stop.
 */
export function onReturn(look: () => void): () => void {
  for (const name of RETURNS) window.addEventListener(name, look);
  return () => {
    for (const name of RETURNS) window.removeEventListener(name, look);
  };
}
