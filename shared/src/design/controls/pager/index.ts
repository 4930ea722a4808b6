export { buildPageTokens, type PagerEntry } from './page-tokens';
export { ProspectListPaginationBar, type ProspectListPaginationBarProps } from './ProspectListPaginationBar';
