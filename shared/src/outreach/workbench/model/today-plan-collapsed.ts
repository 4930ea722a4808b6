import { readItemSync, writeItemSync } from '@/core/storage/page-stores';

/** Whether the user collapsed the daily summary; stored until the window closes. */
const TODAY_PLAN_COLLAPSED_KEY = 'outreach_workbench_today_plan_collapsed';

const readStored = () => readItemSync('sessionStorage', TODAY_PLAN_COLLAPSED_KEY);
export const readWorkbenchTodayPlanCollapsed = (): boolean => readStored() === '1';
export const hasStoredWorkbenchTodayPlanCollapsed = (): boolean => readStored() !== null;
export const writeWorkbenchTodayPlanCollapsed = (collapsed: boolean): void =>
  writeItemSync('sessionStorage', TODAY_PLAN_COLLAPSED_KEY, collapsed ? '1' : '0');
