export const OUTLINE_RAIL_ITEM_HEIGHT = 12;
export const OUTLINE_RAIL_ITEM_GAP = 3;
export const OUTLINE_RAIL_MAX_ITEMS = 20;
const MIN_VISIBLE_ITEMS = 4;

/** The number of bars that fit; a height of 0 means that it was not measured yet. */
export function countFittingBars(height: number): number {
  if (!height) return OUTLINE_RAIL_MAX_ITEMS;
  const fitting = Math.floor(
    (height + OUTLINE_RAIL_ITEM_GAP) / (OUTLINE_RAIL_ITEM_HEIGHT + OUTLINE_RAIL_ITEM_GAP),
  );
  return Math.min(OUTLINE_RAIL_MAX_ITEMS, Math.max(MIN_VISIBLE_ITEMS, fitting));
}

/** The visible items around the active one. */
export function getOutlineWindow<Item>(
  items: readonly Item[],
  activeIndex: number,
  maximum = OUTLINE_RAIL_MAX_ITEMS,
): { startIndex: number; items: readonly Item[] } {
  const visibleCount = Math.max(1, Math.floor(maximum));
  if (items.length <= visibleCount) return { startIndex: 0, items };
  const middle = Math.min(Math.max(activeIndex, 0), items.length - 1);
  const startIndex = Math.max(
    0,
    Math.min(items.length - visibleCount, middle - Math.floor(visibleCount / 2)),
  );
  return { startIndex, items: items.slice(startIndex, startIndex + visibleCount) };
}
