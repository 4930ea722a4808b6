/** Sizes in px, as in tabs.module.css. All tabs are as wide: one with a cross has a shorter label. */
const TAB_WIDTH = 164;
const TAB_GAP = 8;
const MORE_BUTTON = 32;

interface Keyed {
  key: string;
  pinned?: boolean;
}

interface FittedTabs<Tab> {
  visible: Tab[];
  /** Behind the "more" button, in their order. */
  hidden: Tab[];
}

/** Pinned tabs first, then the active one, then the others. */
function orderTabsWithActiveFirst<Tab extends Keyed>(tabs: readonly Tab[], activeKey: string): Tab[] {
  const rank = ({ key, pinned }: Tab) => (pinned ? 0 : key === activeKey ? 1 : 2);
  return tabs.toSorted((one, other) => rank(one) - rank(other));
}

/** Which tabs stand in a strip of this width; the active one always does. All of them while the width is unknown. */
export function fitTabs<Tab extends Keyed>(
  tabs: readonly Tab[],
  activeKey: string,
  width: number,
): FittedTabs<Tab> {
  const needed = (count: number) => count * TAB_WIDTH + (count - 1) * TAB_GAP;
  if (width <= 0 || needed(tabs.length) <= width)
    return { visible: orderTabsWithActiveFirst(tabs, activeKey), hidden: [] };
  let room = 1;
  while (needed(room + 1) <= width - MORE_BUTTON - TAB_GAP) room++;
  const others = tabs.filter(({ key }) => key !== activeKey).slice(0, room - 1);
  const isTaken = (tab: Tab) => tab.key === activeKey || others.includes(tab);
  return {
    visible: orderTabsWithActiveFirst(tabs.filter(isTaken), activeKey),
    hidden: tabs.filter((tab) => !isTaken(tab)),
  };
}
