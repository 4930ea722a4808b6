import { pageStore } from '@/core/storage/page-stores';

/** Whether the day's summary is folded: the user's choice, until the window closes. */
const TODAY_PLAN_COLLAPSED_KEY = 'outreach_workbench_today_plan_collapsed';

const read = () => pageStore('sessionStorage')?.getItem(TODAY_PLAN_COLLAPSED_KEY) ?? null;
export const readWorkbenchTodayPlanCollapsed = (): boolean => read() === '1';
/** False: nobody has chosen yet. */
export const hasStoredWorkbenchTodayPlanCollapsed = (): boolean => read() !== null;
export function writeWorkbenchTodayPlanCollapsed(collapsed: boolean): void {
  try {
    pageStore('sessionStorage')?.setItem(TODAY_PLAN_COLLAPSED_KEY, collapsed ? '1' : '0');
  } catch {
    // Its place is full: the next board begins as usual.
  }
}
