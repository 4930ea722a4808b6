import { useEffect, useState } from 'react';

/**
 * What a screen leaves for the user's next visit, and for no later one.
 * @returns a hook; its `owner`, a store of the user, takes along what was left when he signs out
 */
export function defineLeftBehind<Thing>() {
  const things = new WeakMap<object, Thing>();
  return function useLeftBehind(owner: object) {
    const [before] = useState(() => things.get(owner));
    useEffect(() => void things.delete(owner), [owner]);
    return {
      before,
      /** Gives the way to take it back. */
      leave(thing: Thing) {
        things.set(owner, thing);
        return () => void things.delete(owner);
      },
    };
  };
}
