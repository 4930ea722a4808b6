export { buildPageTokens } from './page-tokens';
export { ProspectListPaginationBar, type ProspectListPaginationBarProps } from './ProspectListPaginationBar';
