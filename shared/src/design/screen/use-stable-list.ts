import { useState } from 'react';

interface FrozenList<List> {
  key: string | number;
  /** The latest list from the caller. */
  current: List;
  /** The list as rendered. */
  shown: List;
}

/**
 * Keeps the order of rows while the pointer is over the list, so that a press does not hit another row after an update.
 * `keep` merges updates into the rendered list. When `key` changes, the user has requested another list, which is shown
 * as it is.
 */
export function useStableList<List>(
  current: List,
  { key, keep }: { key: string | number; keep: (before: List, current: List) => List },
) {
  const [frozen, setFrozen] = useState<FrozenList<List> | null>(null);
  const isFrozen = frozen?.key === key;
  const isUpdated = !isFrozen || frozen.current !== current;
  const shown = !isFrozen ? current : isUpdated ? keep(frozen.shown, current) : frozen.shown;
  if (frozen && isUpdated) setFrozen({ key, current, shown });
  return {
    shown,
    /** Props for the element that contains the rows. */
    hoverProps: {
      onPointerEnter: () => setFrozen({ key, current, shown }),
      onPointerLeave: () => setFrozen(null),
    },
  };
}
