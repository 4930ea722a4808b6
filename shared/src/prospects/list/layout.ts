/** How the list stands in its place: one record of flags, worked out once, so that no part asks the inputs again. */

const DESKTOP_PAGE_SIZE = 20;
const MOBILE_PAGE_SIZE = 10;
const DENSE_LIST_BREAKPOINT = 820;
const COMPACT_PAGINATION_BREAKPOINT = 760;
const SHORT_VIEWPORT_HEIGHT = 820;

export const isShortViewport = ({ height }: { height: number }): boolean =>
  height > 0 && height < SHORT_VIEWPORT_HEIGHT;

interface ListKind {
  inChatCard?: boolean | undefined;
  pickerMode?: boolean | undefined;
  trashMode?: boolean | undefined;
  externalList?: boolean | undefined;
  lockSelectionMode?: boolean | undefined;
}

export interface ListPlace {
  isPhone: boolean;
  /** Of the list; 0 until it is measured. */
  width: number;
  isShortViewport: boolean;
}

export interface ListLayout {
  isPhone: boolean;
  /** Rows of three short lines. */
  isDense: boolean;
  /** Too low for a row that unfolds. */
  isShort: boolean;
  hasCompactPager: boolean;
  isPaged: boolean;
  pageSize: number;
  /** Companies that were found beside what was looked for stand below the others. */
  setsRelatedApart: boolean;
  /** Page and place are there again on return. Only the prospect page's: page 3 of a picker says nothing about it. */
  remembersPlace: boolean;
}

export function listLayout(kind: ListKind, place: ListPlace): ListLayout {
  const { inChatCard = false, pickerMode = false, trashMode = false } = kind;
  const { isPhone, width } = place;
  const isNarrowerThan = (limit: number) => !inChatCard && width > 0 && width < limit;
  const isShort = !inChatCard && !isPhone && place.isShortViewport;
  const isPaged = !inChatCard && !pickerMode;
  return {
    isPhone,
    isDense: isNarrowerThan(DENSE_LIST_BREAKPOINT),
    isShort,
    hasCompactPager: isShort || isNarrowerThan(COMPACT_PAGINATION_BREAKPOINT),
    isPaged,
    pageSize: isPhone ? MOBILE_PAGE_SIZE : DESKTOP_PAGE_SIZE,
    setsRelatedApart: isPaged && !trashMode,
    remembersPlace: isPaged && !kind.externalList && !kind.lockSelectionMode,
  };
}
