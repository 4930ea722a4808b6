/** New ones go to the end, so the order of choosing is kept. */
export const toggleItem = <Item>(items: readonly Item[], item: Item): Item[] =>
  items.includes(item) ? items.filter((other) => other !== item) : [...items, item];
