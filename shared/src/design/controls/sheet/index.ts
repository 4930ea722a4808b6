export { GeneralSideSheet } from './GeneralSideSheet';
export { BACKDROP_ENABLE_DELAY_MS, DEFAULT_WIDTH, resolvePanelWidth, SLIDE_DURATION_MS } from './panel-width';
