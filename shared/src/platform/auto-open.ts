/** Whether dialogs may open by themselves. Work that they must not cover suspends them, in any layer. */
const suspensions = new Set<object>();
const listeners = new Set<() => void>();

export const isAutoOpenSuspended = (): boolean => suspensions.size > 0;

/** Prevents dialogs from opening automatically until the returned function is called. */
export function suspendAutoOpen(): () => void {
  const suspension = {};
  suspensions.add(suspension);
  return () => {
    suspensions.delete(suspension);
    for (const listener of listeners) listener();
  };
}

/** Calls the listener when a suspension ends; returns the function to unsubscribe. */
export function onAutoOpenResumed(listener: () => void): () => void {
  listeners.add(listener);
  return () => listeners.delete(listener);
}
