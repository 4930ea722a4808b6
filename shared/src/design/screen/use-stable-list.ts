import { useState } from 'react';

interface FrozenList<List> {
  key: string | number;
  /** The latest list, as given by the caller. */
  now: List;
  /** The list as rendered. */
  shown: List;
}

/**
 * Keeps the order of rows while the pointer is over the list, so that a press does not hit another row after an update.
 * `keep` merges updates into the rendered list. When `key` changes, the user has requested another list, which is shown
 * as it is.
 */
export function useStableList<List>(
  now: List,
  { key, keep }: { key: string | number; keep: (before: List, now: List) => List },
) {
  const [frozen, setFrozen] = useState<FrozenList<List> | null>(null);
  const isFrozen = frozen?.key === key;
  const isUpdated = !isFrozen || frozen.now !== now;
  const shown = !isFrozen ? now : isUpdated ? keep(frozen.shown, now) : frozen.shown;
  if (frozen && isUpdated) setFrozen({ key, now, shown });
  return {
    shown,
    /** Props for the element that contains the rows. */
    hoverProps: {
      onPointerEnter: () => setFrozen({ key, now, shown }),
      onPointerLeave: () => setFrozen(null),
    },
  };
}
