/** Widths of the dashboard below which its parts change their layout. */
const DASHBOARD_TWO_COL_BREAKPOINT = 520;
const DASHBOARD_PHONE_BREAKPOINT = 640;
const DASHBOARD_THREE_COL_BREAKPOINT = 680;
const DASHBOARD_FILTER_WRAP_BREAKPOINT = 740;
const DASHBOARD_CHART_STACK_BREAKPOINT = 860;
const DASHBOARD_ACTION_ROW_BREAKPOINT = 920;
const DASHBOARD_KPI_ROW_BREAKPOINT = 1020;

interface Dimensions {
  isPhone: boolean;
  windowWidth: number;
  /** 0 until measured. */
  containerWidth: number;
}

/** Adapts each part of the dashboard to the available width. */
export function resolveDashboardLayout({ isPhone, windowWidth, containerWidth }: Dimensions) {
  const width = containerWidth > 0 ? containerWidth : windowWidth;
  const isBelow = (limit: number) => width > 0 && width < limit;
  const isSingleColumn = isPhone || isBelow(DASHBOARD_TWO_COL_BREAKPOINT);
  const countKpiColumns = () => {
    if (isSingleColumn) return 1;
    if (isBelow(DASHBOARD_THREE_COL_BREAKPOINT)) return 2;
    return isBelow(DASHBOARD_KPI_ROW_BREAKPOINT) ? 3 : 5;
  };
  const countActionColumns = () => {
    if (isSingleColumn) return 1;
    return isBelow(DASHBOARD_ACTION_ROW_BREAKPOINT) ? 2 : 4;
  };
  return {
    isCompactHeader: isPhone || isBelow(DASHBOARD_PHONE_BREAKPOINT),
    isCompactFilters: isPhone || isBelow(DASHBOARD_FILTER_WRAP_BREAKPOINT),
    chartsStacked: isPhone || isBelow(DASHBOARD_CHART_STACK_BREAKPOINT),
    kpiColumns: countKpiColumns(),
    actionColumns: countActionColumns(),
  };
}
