/** Below these widths of the dashboard its parts give way. */
export const DASHBOARD_TWO_COL_BREAKPOINT = 520;
export const DASHBOARD_PHONE_BREAKPOINT = 640;
export const DASHBOARD_THREE_COL_BREAKPOINT = 680;
export const DASHBOARD_FILTER_WRAP_BREAKPOINT = 740;
export const DASHBOARD_CHART_STACK_BREAKPOINT = 860;
export const DASHBOARD_TABLE_COMPACT_BREAKPOINT = 860;
export const DASHBOARD_ACTION_ROW_BREAKPOINT = 920;
export const DASHBOARD_KPI_ROW_BREAKPOINT = 1020;

interface Room {
  isPhone: boolean;
  windowWidth: number;
  /** 0 until it is known. */
  containerWidth: number;
}

export function resolveDashboardLayout({ isPhone, windowWidth, containerWidth }: Room) {
  const width = containerWidth > 0 ? containerWidth : windowWidth;
  const isBelow = (limit: number) => width > 0 && width < limit;
  const isSingle = isPhone || isBelow(DASHBOARD_TWO_COL_BREAKPOINT);
  const fewer = isBelow(DASHBOARD_THREE_COL_BREAKPOINT) ? 2 : 3;
  return {
    isPhoneCompact: isPhone,
    isCompactHeader: isSingle || isBelow(DASHBOARD_PHONE_BREAKPOINT),
    isCompactFilters: isSingle || isBelow(DASHBOARD_FILTER_WRAP_BREAKPOINT),
    /** Wider than its place: it scrolls sideways. */
    isCompactTable: isSingle || isBelow(DASHBOARD_TABLE_COMPACT_BREAKPOINT),
    chartsStacked: isSingle || isBelow(DASHBOARD_CHART_STACK_BREAKPOINT),
    kpiColumns: isSingle ? 1 : isBelow(DASHBOARD_KPI_ROW_BREAKPOINT) ? fewer : 5,
    actionColumns: isSingle ? 1 : isBelow(DASHBOARD_ACTION_ROW_BREAKPOINT) ? 2 : 4,
  };
}
