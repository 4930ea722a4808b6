export { CustomerTagTabs, type CustomerTabItem, type CustomerTagTabsProps } from './CustomerTagTabs';
export { fitTabs } from './fit-tabs';
export { TabStrip, type TabStripItem, type TabStripProps } from './TabStrip';
