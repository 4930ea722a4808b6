import { showGlobalToast } from '@/design/theme';
import { getBackgroundCheckTask } from '../api';
import {
  resolvePendingAutoOpenTasks,
  shouldOpenTaskChatImmediately,
  type PendingAutoOpen,
} from '../rules/auto-open';
import type { BackgroundCheckCompanyInput, BackgroundCheckTask } from '../types';
import type { Awaited, Part } from './types';

/** What a task's conversation is called. */
export function backgroundCheckChatLabel(companies: readonly BackgroundCheckCompanyInput[]): string {
  const name = companies[0]?.company_name.trim();
  if (!name) return '背调对话';
  return companies.length > 1 ? `${name} 等 ${companies.length} 家` : name;
}

const chatOf = ({ chat_id: id }: BackgroundCheckTask['task']): number | null =>
  typeof id === 'number' && id > 0 ? id : null;

/** Conversations that open by themselves when their checks begin, each once. */
export function createAwaited({ get, set, around, isShown }: Part): Awaited {
  const opened = new Set<number>();
  const verifying = new Set<number>();

  const open = ({ taskId, chatId, label }: PendingAutoOpen) => {
    if (opened.has(taskId) || !isShown()) return;
    opened.add(taskId);
    around.openConversation(chatId, label);
  };
  const forget = (ids: readonly number[]) => {
    if (ids.length)
      set(({ awaited }) => ({ awaited: awaited.filter(({ taskId }) => !ids.includes(taskId)) }));
  };
  /** The queue has lost sight of a task: only the task itself knows what became of it. */
  const verify = async (entry: PendingAutoOpen) => {
    const { taskId } = entry;
    if (verifying.has(taskId)) return;
    verifying.add(taskId);
    const { data, error } = await getBackgroundCheckTask(taskId);
    verifying.delete(taskId);
    if (error !== undefined || data.task.status === 'pending') return;
    forget([taskId]);
    if (data.task.status !== 'canceled') open({ ...entry, chatId: chatOf(data.task) ?? entry.chatId });
  };
  const settleAwaited = () => {
    const { awaited, queue, records } = get();
    if (!awaited.length) return;
    const decision = resolvePendingAutoOpenTasks(awaited, queue, records ?? []);
    forget([...decision.open.map(({ taskId }) => taskId), ...decision.dropIds]);
    decision.open.forEach(open);
    for (const entry of decision.verify) void verify(entry);
  };

  return {
    awaited: [],
    openTaskChat(task, companies, records, { quiet = false } = {}) {
      const chatId = chatOf(task);
      if (chatId === null) return;
      const entry = { taskId: task.id, chatId, label: backgroundCheckChatLabel(companies) };
      const { queue, awaited } = get();
      const now = { taskId: task.id, taskStatus: task.status, queueStatus: queue, records };
      if (shouldOpenTaskChatImmediately(now)) return open(entry);
      if (!awaited.some(({ taskId }) => taskId === task.id)) set({ awaited: [...awaited, entry] });
      if (!quiet) showGlobalToast('已加入背调队列，开始执行时将自动打开对话', 'info');
    },

    settleAwaited,
  };
}
