import type { StoreApi } from 'zustand';
import type { KbTask } from '../api/records';
import { useKnowledgeBaseContext, type KnowledgeBaseState } from '../store';

/** The task that was submitted here last: lists show it before the service does. */

export const getSubmittedKbTask = (store: StoreApi<KnowledgeBaseState>): KbTask | null =>
  store.getState().submitted;
export const useSubmittedKbTask = (): KbTask | null => useKnowledgeBaseContext(({ submitted }) => submitted);

export function recordSubmittedKbTask(store: StoreApi<KnowledgeBaseState>, task: KbTask | null): void {
  const known = getSubmittedKbTask(store);
  if (known?.taskId === task?.taskId && known?.status === task?.status) return;
  store.setState({ submitted: task && { ...task, source: task.source || 'runtime' } });
}
