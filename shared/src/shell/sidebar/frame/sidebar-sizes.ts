export const DEFAULT_SIDEBAR_WIDTH = 280;
export const MIN_SIDEBAR_WIDTH = 240;
export const MAX_SIDEBAR_WIDTH = 900;
export const COLLAPSED_SIDEBAR_WIDTH = 72;
/** The minimum width of the page between the sidebar and a panel on the right. */
const PANEL_MIN_MAIN_CONTENT_WIDTH = 640;
export const RAIL_TOOLTIP_DELAY_MS = 300;

/** Whether a panel opening at the right leaves the page too narrow beside the docked sidebar. */
export const shouldAutoCollapseMainSidebar = (
  windowWidth: number,
  sidebarWidth: number,
  panelWidth = Math.max(420, Math.round(0.4 * windowWidth)),
): boolean => windowWidth > 0 && windowWidth - sidebarWidth - panelWidth < PANEL_MIN_MAIN_CONTENT_WIDTH;
