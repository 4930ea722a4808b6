import { readItemSync, writeItemSync } from '@/core/storage/page-stores';

/** Whether the user collapsed the daily summary; stored until the window closes. */
const TODAY_PLAN_COLLAPSED_KEY = 'outreach_workbench_today_plan_collapsed';

const read = () => readItemSync('sessionStorage', TODAY_PLAN_COLLAPSED_KEY);
export const readWorkbenchTodayPlanCollapsed = (): boolean => read() === '1';
export const hasStoredWorkbenchTodayPlanCollapsed = (): boolean => read() !== null;
export const writeWorkbenchTodayPlanCollapsed = (collapsed: boolean): void =>
  writeItemSync('sessionStorage', TODAY_PLAN_COLLAPSED_KEY, collapsed ? '1' : '0');
