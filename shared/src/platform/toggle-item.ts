/** A chosen one leaves the list, another one joins its end. */
export const toggleItem = <Item>(items: readonly Item[], item: Item): Item[] =>
  items.includes(item) ? items.filter((other) => other !== item) : [...items, item];
