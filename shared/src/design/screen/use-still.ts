import { useState } from 'react';

interface Held<List> {
  key: string | number;
  now: List;
  shown: List;
}

/**
 * A list whose rows stay in their places while the pointer is on them, so that no press meets another one. `keep` puts what has
 * come by itself into the list as it stands; with another `key` the user has asked for another list, and gets it.
 */
export function useStill<List>(
  now: List,
  { key, keep }: { key: string | number; keep: (before: List, now: List) => List },
) {
  const [held, setHeld] = useState<Held<List> | null>(null);
  const isHeld = held?.key === key;
  const isNew = !isHeld || held.now !== now;
  const shown = !isHeld ? now : isNew ? keep(held.shown, now) : held.shown;
  if (held && isNew) setHeld({ key, now, shown });
  return {
    shown,
    /** For the box around the rows. */
    hand: {
      onPointerEnter: () => setHeld({ key, now, shown }),
      onPointerLeave: () => setHeld(null),
    },
  };
}
