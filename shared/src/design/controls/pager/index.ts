export { buildPageTokens, type PageToken } from './page-tokens';
export { ProspectListPaginationBar, type ProspectListPaginationBarProps } from './ProspectListPaginationBar';
