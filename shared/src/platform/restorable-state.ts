import { useEffect, useState } from 'react';

/**
 * Creates a hook to save the state of a screen when the user leaves it, and to restore it on the next visit only.
 * @returns a hook; its `owner` is a store of the user, so that the state is lost on sign-out
 */
export function defineRestorableState<State>() {
  const states = new WeakMap<object, State>();
  return function useRestorableState(owner: object) {
    const [restored] = useState(() => states.get(owner));
    useEffect(() => void states.delete(owner), [owner]);
    return {
      restored,
      /** Saves the state; returns the function to discard it. */
      save(state: State) {
        states.set(owner, state);
        return () => void states.delete(owner);
      },
    };
  };
}
