import type { OutreachPoolBatchItem } from '../model/pool-batch';
import { totalOf, type OutreachPoolBatchResult } from './batch-counts';

/** What companies lack, in the order in which the toast names it. */
const NOT_READY = [
  ['pausedCompany', 'paused_company', '家触达已暂停，请先恢复后再批准'],
  ['pausedAgent', 'paused_agent', '家助手已暂停，请先开启助手工作'],
  ['pausedMailbox', 'paused_mailbox', '家发信邮箱未配置，请先绑定邮箱'],
  ['waitingPoolFill', 'waiting_pool_fill', '家待确认入池，请先完成确认'],
  // Any other reason counts here.
  ['notFound', 'not_found', '家任务还没就绪，请稍后重试'],
  ['unknown', 'workflow_state_unknown', '家系统验证失败，请稍后重试'],
  ['insufficient', 'insufficient_points', '家小鱼干不足，请'],
  ['notApplied', 'approval_not_applied', '家批准尚未生效，请稍后再试'],
] as const;
export type OutreachNotReadySummary = Record<(typeof NOT_READY)[number][0], number>;

export function summarizeNotReadyReasons(items: readonly OutreachPoolBatchItem[]): OutreachNotReadySummary {
  const summary = Object.fromEntries(NOT_READY.map(([name]) => [name, 0])) as OutreachNotReadySummary;
  for (const { item_status, reason } of items)
    if (item_status === 'not_ready')
      summary[NOT_READY.find(([, known]) => known === reason?.trim())?.[0] ?? 'notFound'] += 1;
  return summary;
}
function notReadyPhrases(items: readonly OutreachPoolBatchItem[], way: string): (string | false)[] {
  const summary = summarizeNotReadyReasons(items);
  return NOT_READY.map(
    ([name, , phrase]) =>
      summary[name] > 0 && `${summary[name]} ${phrase}${name === 'insufficient' ? way : ''}`,
  );
}

export interface PoolBatchToast {
  kind: 'success' | 'warning' | 'error';
  message: string;
}

const warn = (...parts: (string | false)[]): PoolBatchToast => ({
  kind: 'warning',
  message: parts.filter(Boolean).join('，'),
});

/** What became of a batch; `verb` is what its button says, `way` how this user gets points. */
export function formatPoolBatchToast(
  verb: string,
  result: OutreachPoolBatchResult,
  way = '充值',
): PoolBatchToast {
  const { succeeded, failed, notReady, items, error, finished } = result;
  const total = totalOf(result);
  const rest = total - succeeded - failed - notReady;
  const counts = [succeeded > 0 && `已${verb} ${succeeded} 家`, failed > 0 && `失败 ${failed} 家`];

  if (error && !succeeded) return { kind: 'error', message: error };
  if (!finished) return warn(...counts, ...notReadyPhrases(items, way), '其余仍在处理，请稍后刷新查看');
  if (error && rest > 0) return warn(...counts, ...notReadyPhrases(items, way), `其余 ${rest} 家未处理`);
  if (notReady) return warn(...counts, ...notReadyPhrases(items, way));
  if (!failed) return { kind: 'success', message: total > 1 ? `已${verb} ${succeeded} 家` : `已${verb}` };

  const poor = items.filter((item) => item.error?.trim() === 'insufficient_points').length;
  const poorly = `${poor} 家因小鱼干不足未批准`;
  if (succeeded) return warn(`${verb}完成：成功 ${succeeded}`, poor ? poorly : `失败 ${failed}`);
  if (poor && poor === failed) return { kind: 'error', message: poor > 1 ? poorly : `小鱼干不足，请${way}` };
  return { kind: 'error', message: total > 1 ? `${verb}失败（${failed} 家）` : `${verb}失败` };
}
