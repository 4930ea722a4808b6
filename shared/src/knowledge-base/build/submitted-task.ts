import type { StoreApi } from 'zustand';
import type { KbTask } from '../api/records';
import { useKnowledgeBaseContext, type KnowledgeBaseState } from '../store';

/** The task that this client submitted last. The list of builds shows it until the service lists it. */

export const getSubmittedKbTask = (store: StoreApi<KnowledgeBaseState>): KbTask | null =>
  store.getState().submitted;
export const useSubmittedKbTask = (): KbTask | null => useKnowledgeBaseContext(({ submitted }) => submitted);

export function recordSubmittedKbTask(store: StoreApi<KnowledgeBaseState>, task: KbTask | null): void {
  const current = getSubmittedKbTask(store);
  if (current?.taskId === task?.taskId && current?.status === task?.status) return;
  store.setState({ submitted: task && { ...task, source: task.source || 'runtime' } });
}
