import { readItemSync, writeItemSync } from '@/core/storage/page-stores';

/** How wide the drawers of outreach are: by the area they lie in, and as the user has last drawn them. */

export interface DrawerArea {
  containerWidth: number;
  /** Over the page, with this distance to the area's edges; otherwise beside it. */
  overlay?: boolean;
  inset?: number;
}
interface Limits {
  min: number;
  max: number;
}
export interface DrawerWidths {
  storageKey: string;
  limits: (area: DrawerArea) => Limits;
  /** Until the user has chosen another one. */
  first: (containerWidth: number) => number;
}

const LEAST_AREA = 280;
const available = ({ containerWidth, overlay, inset = 0 }: DrawerArea): number =>
  overlay ? Math.max(LEAST_AREA, containerWidth - 2 * inset) : containerWidth;

export const OUTREACH_CONFIG_SIDEBAR_WIDTH_KEY = 'sable-wren:outreach-config-sidebar-width';
/** Below it a form takes all the room there is. */
const WIDE_AREA = 760;

export const resolveDefaultConfigSidebarWidth = (containerWidth: number): number =>
  containerWidth > 0 ? Math.min(containerWidth, Math.max(460, Math.floor(containerWidth * 0.56))) : 640;

function configLimits(area: DrawerArea): Limits {
  if (!(area.containerWidth > 0)) return { min: 360, max: 860 };
  const room = available(area);
  const isWide = room >= WIDE_AREA;
  const min = isWide ? Math.min(460, Math.floor(room * 0.45)) : Math.min(340, room);
  return { min, max: Math.max(min, isWide ? Math.min(860, Math.floor(room * 0.72)) : room) };
}
export const CONFIG_DRAWER: DrawerWidths = {
  storageKey: OUTREACH_CONFIG_SIDEBAR_WIDTH_KEY,
  limits: configLimits,
  first: resolveDefaultConfigSidebarWidth,
};

export const OUTREACH_PROSPECT_SIDEBAR_WIDTH_KEY = 'sable-wren:outreach-prospect-sidebar-width';
const OUTREACH_SIDEBAR_WIDTH_RATIO = 0.4;
const OUTREACH_SIDEBAR_MAX_WIDTH = 520;
const OUTREACH_PAGE_MIN_WIDTH_RATIO = 0.55;
const PROSPECT_OVERLAY_MAX = 560;

/** The page beside it keeps its share. */
export const resolveMaxSidebarWidth = (width: number): number =>
  width > 0
    ? Math.max(
        320,
        Math.min(OUTREACH_SIDEBAR_MAX_WIDTH, Math.floor(width * (1 - OUTREACH_PAGE_MIN_WIDTH_RATIO))),
      )
    : OUTREACH_SIDEBAR_MAX_WIDTH;
export const resolveDefaultSidebarWidth = (containerWidth: number): number =>
  Math.min(
    Math.max(320, Math.floor(containerWidth * OUTREACH_SIDEBAR_WIDTH_RATIO)),
    resolveMaxSidebarWidth(containerWidth),
  );

export const PROSPECT_DRAWER: DrawerWidths = {
  storageKey: OUTREACH_PROSPECT_SIDEBAR_WIDTH_KEY,
  limits: (area) => {
    const room = available(area);
    const min = Math.min(320, Math.max(260, 0.35 * room));
    const max = area.overlay ? Math.min(room, PROSPECT_OVERLAY_MAX) : resolveMaxSidebarWidth(room);
    return { min, max: Math.max(min, max) };
  },
  first: resolveDefaultSidebarWidth,
};

export function readStoredSidebarWidth(key: string): number | null {
  const width = Number(readItemSync('localStorage', key));
  return Number.isFinite(width) && width > 0 ? width : null;
}
export function writeStoredSidebarWidth(key: string, width: number): void {
  if (Number.isFinite(width) && width > 0) writeItemSync('localStorage', key, String(Math.round(width)));
}

/** The width to draw: what the user chose, as far as the area allows. */
export function drawerWidth(widths: DrawerWidths, area: DrawerArea, chosen: number | null): number {
  const { min, max } = widths.limits(area);
  const wanted = chosen ?? readStoredSidebarWidth(widths.storageKey) ?? widths.first(area.containerWidth);
  return Math.min(max, Math.max(min, wanted));
}
