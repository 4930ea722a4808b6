import { showGlobalToast } from '@/design/theme';
import { getBackgroundCheckTask } from '../api';
import {
  resolvePendingAutoOpenTasks,
  shouldOpenTaskChatImmediately,
  type PendingAutoOpen,
} from '../rules/auto-open';
import type { BackgroundCheckCompanyInput, BackgroundCheckTask } from '../types';
import type { PendingChats, SliceContext } from './types';

/** The title of a task's chat tab. */
function backgroundCheckChatLabel(companies: readonly BackgroundCheckCompanyInput[]): string {
  const name = companies[0]?.company_name.trim();
  if (!name) return '背调对话';
  return companies.length > 1 ? `${name} 等 ${companies.length} 家` : name;
}

const chatOf = ({ chat_id: id }: BackgroundCheckTask['task']): number | null =>
  typeof id === 'number' && id > 0 ? id : null;

/** Opens the chat of each task once, when its checks start. */
export function createPendingChats({ get, set, dependencies, isMounted }: SliceContext): PendingChats {
  const opened = new Set<number>();
  const verifying = new Set<number>();

  const open = ({ taskId, chatId, label }: PendingAutoOpen) => {
    if (opened.has(taskId) || !isMounted()) return;
    opened.add(taskId);
    dependencies.offerConversation(chatId, label);
  };
  const remove = (ids: readonly number[]) => {
    if (ids.length)
      set(({ pendingChats }) => ({
        pendingChats: pendingChats.filter(({ taskId }) => !ids.includes(taskId)),
      }));
  };
  /** Loads the status of a task that is in neither the queue nor the records. */
  const verify = async (entry: PendingAutoOpen) => {
    const { taskId } = entry;
    if (verifying.has(taskId)) return;
    verifying.add(taskId);
    const { data, error } = await getBackgroundCheckTask(taskId);
    verifying.delete(taskId);
    if (error !== undefined || data.task.status === 'pending') return;
    remove([taskId]);
    if (data.task.status !== 'canceled') open({ ...entry, chatId: chatOf(data.task) ?? entry.chatId });
  };
  const openStartedChats = () => {
    const { pendingChats, queue, records } = get();
    if (!pendingChats.length) return;
    const decision = resolvePendingAutoOpenTasks(pendingChats, queue, records ?? []);
    remove([...decision.open.map(({ taskId }) => taskId), ...decision.dropIds]);
    decision.open.forEach(open);
    for (const entry of decision.verify) void verify(entry);
  };

  return {
    pendingChats: [],
    openTaskChat(task, companies, records, isQuiet) {
      const chatId = chatOf(task);
      if (chatId === null) return;
      const entry = { taskId: task.id, chatId, label: backgroundCheckChatLabel(companies) };
      const { queue, pendingChats } = get();
      const state = { taskId: task.id, taskStatus: task.status, queueStatus: queue, records };
      if (shouldOpenTaskChatImmediately(state)) return open(entry);
      if (!pendingChats.some(({ taskId }) => taskId === task.id))
        set({ pendingChats: [...pendingChats, entry] });
      if (!isQuiet) showGlobalToast('已加入背调队列，开始执行时将自动打开对话', 'info');
    },

    openStartedChats,
  };
}
