import { readItemSync, writeItemSync } from '@/core/storage/page-stores';

/** Widths of the outreach drawers: the limits of their area, and the width that the user has chosen. */

export interface DrawerArea {
  /** 0 if unknown. */
  containerWidth: number;
  /** Above the page, with `inset` as distance to the area's edges; otherwise beside the page. */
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
  /** The width until the user chooses one. */
  initial: (containerWidth: number) => number;
}

const MIN_OVERLAY_WIDTH = 280;
const availableWidth = ({ containerWidth, overlay, inset = 0 }: DrawerArea): number =>
  overlay ? Math.max(MIN_OVERLAY_WIDTH, containerWidth - 2 * inset) : containerWidth;

// The drawer with an assistant's settings.
const OUTREACH_CONFIG_SIDEBAR_WIDTH_KEY = 'sable-wren:outreach-config-sidebar-width';
/** In narrower areas the form may take the full width. */
const WIDE_AREA = 760;

export const resolveDefaultConfigSidebarWidth = (containerWidth: number): number =>
  containerWidth > 0 ? Math.min(containerWidth, Math.max(460, Math.floor(containerWidth * 0.56))) : 640;

function configLimits(area: DrawerArea): Limits {
  if (!(area.containerWidth > 0)) return { min: 360, max: 860 };
  const available = availableWidth(area);
  const isWide = available >= WIDE_AREA;
  const min = isWide ? Math.min(460, Math.floor(available * 0.45)) : Math.min(340, available);
  return { min, max: Math.max(min, isWide ? Math.min(860, Math.floor(available * 0.72)) : available) };
}
export const CONFIG_DRAWER: DrawerWidths = {
  storageKey: OUTREACH_CONFIG_SIDEBAR_WIDTH_KEY,
  limits: configLimits,
  initial: resolveDefaultConfigSidebarWidth,
};

// The drawer with a company's details and chats.
const OUTREACH_PROSPECT_SIDEBAR_WIDTH_KEY = 'sable-wren:outreach-prospect-sidebar-width';
const OUTREACH_SIDEBAR_WIDTH_RATIO = 0.4;
const OUTREACH_SIDEBAR_MAX_WIDTH = 520;
const OUTREACH_PAGE_MIN_WIDTH_RATIO = 0.55;
const PROSPECT_OVERLAY_MAX = 560;

function resolveMaxSidebarWidth(containerWidth: number): number {
  if (!(containerWidth > 0)) return OUTREACH_SIDEBAR_MAX_WIDTH;
  const leftByPage = Math.floor(containerWidth * (1 - OUTREACH_PAGE_MIN_WIDTH_RATIO));
  return Math.max(320, Math.min(OUTREACH_SIDEBAR_MAX_WIDTH, leftByPage));
}
export function resolveDefaultSidebarWidth(containerWidth: number): number {
  const share = Math.floor(containerWidth * OUTREACH_SIDEBAR_WIDTH_RATIO);
  return Math.min(Math.max(320, share), resolveMaxSidebarWidth(containerWidth));
}

export const PROSPECT_DRAWER: DrawerWidths = {
  storageKey: OUTREACH_PROSPECT_SIDEBAR_WIDTH_KEY,
  limits: (area) => {
    const available = availableWidth(area);
    const min = Math.min(320, Math.max(260, 0.35 * available));
    const max = area.overlay ? Math.min(available, PROSPECT_OVERLAY_MAX) : resolveMaxSidebarWidth(available);
    return { min, max: Math.max(min, max) };
  },
  initial: resolveDefaultSidebarWidth,
};

export function readStoredSidebarWidth(key: string): number | null {
  const width = Number(readItemSync('localStorage', key));
  return Number.isFinite(width) && width > 0 ? width : null;
}
export function writeStoredSidebarWidth(key: string, width: number): void {
  if (Number.isFinite(width) && width > 0) writeItemSync('localStorage', key, String(Math.round(width)));
}

/** The user's chosen width, clamped to the area's limits. */
export function drawerWidth(widths: DrawerWidths, area: DrawerArea, chosen: number | null): number {
  const { min, max } = widths.limits(area);
  const preferred =
    chosen ?? readStoredSidebarWidth(widths.storageKey) ?? widths.initial(area.containerWidth);
  return Math.min(max, Math.max(min, preferred));
}
