export { ContentsList } from './ContentsList';
export { firstBelow, scrollTo } from './places';
export { useContents } from './use-contents';
