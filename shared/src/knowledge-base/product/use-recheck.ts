import { useState } from 'react';
import { showGlobalToast } from '@/design/theme';
import { isKbTaskInProgress } from '../api/task-state';
import type { Work } from './use-work';

/** Asks how a build stands, and tells what came of it. */
export function useRecheck({ refresh }: Work) {
  const [refreshing, setRefreshing] = useState(false);
  const onRefresh = async () => {
    if (refreshing) return;
    setRefreshing(true);
    const answer = await refresh();
    setRefreshing(false);
    if (!answer) return showGlobalToast('重新检查失败，请稍后重试', 'error');
    const isBuilding = isKbTaskInProgress(answer.latestTask?.status);
    showGlobalToast(isBuilding ? '已重新检查，整理仍在进行中' : '企业档案状态已刷新', 'success');
  };
  return { refreshing, onRefresh };
}
