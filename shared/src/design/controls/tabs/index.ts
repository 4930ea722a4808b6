export { CustomerTagTabs, type CustomerTabItem, type CustomerTagTabsProps } from './CustomerTagTabs';
export { TabStrip } from './TabStrip';
