/** Removes an item from a list, or appends it if it is missing. */
export const toggleItem = <Item>(items: readonly Item[], item: Item): Item[] =>
  items.includes(item) ? items.filter((other) => other !== item) : [...items, item];
