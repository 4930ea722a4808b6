import { useState } from 'react';
import { showGlobalToast } from '@/design/theme';
import { failureText } from '../api/failure-text';
import { isKbTaskInProgress } from '../api/task-state';
import type { ProductReadings } from './use-product-readings';
import type { TaskRunner } from './use-task-runner';

/** Reloads the state of the build and shows the result as a toast. */
export function useRecheck({ refresh }: TaskRunner, { overview: { lastFailure } }: ProductReadings) {
  const [refreshing, setRefreshing] = useState(false);
  const onRefresh = async () => {
    if (refreshing) return;
    setRefreshing(true);
    const overview = await refresh();
    setRefreshing(false);
    if (!overview) return showGlobalToast(failureText(lastFailure(), '重新检查失败，请稍后重试'), 'error');
    const isBuilding = isKbTaskInProgress(overview.latestTask?.status);
    showGlobalToast(isBuilding ? '已重新检查，整理仍在进行中' : '企业档案状态已刷新', 'success');
  };
  return { refreshing, onRefresh };
}
