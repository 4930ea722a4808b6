/** The layout of a list as a set of flags, computed once from its props and size. */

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

interface ListSize {
  isPhone: boolean;
  /** Width of the list; 0 until it is measured. */
  width: number;
  isShortViewport: boolean;
}

export interface ListLayout {
  isPhone: boolean;
  /** Uses the compact row layout. */
  isDense: boolean;
  /** The window is too low to unfold rows. */
  isShort: boolean;
  hasCompactPager: boolean;
  isPaged: boolean;
  pageSize: number;
  /** Related companies have their own section below the others. */
  separatesRelated: boolean;
  /** Restores page and scroll position on return. Only for the prospect page; pickers start at page one. */
  restoresPosition: boolean;
}

export function listLayout(kind: ListKind, size: ListSize): ListLayout {
  const { inChatCard = false, pickerMode = false, trashMode = false } = kind;
  const { isPhone, width } = size;
  const isNarrowerThan = (limit: number) => !inChatCard && width > 0 && width < limit;
  const isShort = !inChatCard && !isPhone && size.isShortViewport;
  const isPaged = !inChatCard && !pickerMode;
  return {
    isPhone,
    isDense: isNarrowerThan(DENSE_LIST_BREAKPOINT),
    isShort,
    hasCompactPager: isShort || isNarrowerThan(COMPACT_PAGINATION_BREAKPOINT),
    isPaged,
    pageSize: isPhone ? MOBILE_PAGE_SIZE : DESKTOP_PAGE_SIZE,
    separatesRelated: isPaged && !trashMode,
    restoresPosition: isPaged && !kind.externalList && !kind.lockSelectionMode,
  };
}
