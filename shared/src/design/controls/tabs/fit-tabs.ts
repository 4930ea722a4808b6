/** Sizes in px, as in tabs.module.css. All tabs have the same width. */
const TAB_WIDTH = 164;
const TAB_GAP = 8;
const MENU_BUTTON_WIDTH = 32;
interface Tab {
  key: string;
  pinned?: boolean;
}

interface FittedTabs<Item> {
  visible: Item[];
  /** Listed in the menu of the remaining tabs. */
  hidden: Item[];
}

/** Pinned tabs first, then the active one, then the others. */
function orderTabsWithActiveFirst<Item extends Tab>(tabs: readonly Item[], activeKey: string): Item[] {
  const rank = ({ key, pinned }: Item) => (pinned ? 0 : key === activeKey ? 1 : 2);
  return tabs.toSorted((one, other) => rank(one) - rank(other));
}

/** Splits tabs by the available width. The active tab is always visible; all are while the width is unknown (0). */
export function fitTabs<Item extends Tab>(
  tabs: readonly Item[],
  activeKey: string,
  width: number,
): FittedTabs<Item> {
  const widthOf = (count: number) => count * TAB_WIDTH + (count - 1) * TAB_GAP;
  if (width <= 0 || widthOf(tabs.length) <= width)
    return { visible: orderTabsWithActiveFirst(tabs, activeKey), hidden: [] };
  let visibleCount = 1;
  while (widthOf(visibleCount + 1) <= width - MENU_BUTTON_WIDTH - TAB_GAP) visibleCount++;
  const others = tabs.filter(({ key }) => key !== activeKey).slice(0, visibleCount - 1);
  const isVisible = (tab: Item) => tab.key === activeKey || others.includes(tab);
  return {
    visible: orderTabsWithActiveFirst(tabs.filter(isVisible), activeKey),
    hidden: tabs.filter((tab) => !isVisible(tab)),
  };
}
