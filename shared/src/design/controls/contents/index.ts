export { ContentsList } from './ContentsList';
export { firstBelow, scrollTo } from './scroll-position';
export { useContents } from './use-contents';
