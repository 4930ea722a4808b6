import type { OutreachPoolBatchItem } from '../model/pool-batch';
import { totalOf, type OutreachPoolBatchResult } from './batch-counts';

/** Why companies were not ready, in the order in which the toast lists it. `reason` is the service's name. */
const NOT_READY = [
  { reason: 'paused_company', counter: 'pausedCompany', text: '家触达已暂停，请先恢复后再批准' },
  { reason: 'paused_agent', counter: 'pausedAgent', text: '家助手已暂停，请先开启助手工作' },
  { reason: 'paused_mailbox', counter: 'pausedMailbox', text: '家发信邮箱未配置，请先绑定邮箱' },
  { reason: 'waiting_pool_fill', counter: 'waitingPoolFill', text: '家待确认入池，请先完成确认' },
  // Also counts reasons that are not listed here.
  { reason: 'not_found', counter: 'notFound', text: '家任务还没就绪，请稍后重试' },
  { reason: 'workflow_state_unknown', counter: 'unknown', text: '家系统验证失败，请稍后重试' },
  // How to get more points depends on the user.
  { reason: 'insufficient_points', counter: 'insufficient', text: '家小鱼干不足，请' },
  { reason: 'approval_not_applied', counter: 'notApplied', text: '家批准尚未生效，请稍后再试' },
] as const;
type OutreachNotReadySummary = Record<(typeof NOT_READY)[number]['counter'], number>;

function summarizeNotReadyReasons(items: readonly OutreachPoolBatchItem[]): OutreachNotReadySummary {
  const summary = Object.fromEntries(NOT_READY.map(({ counter }) => [counter, 0])) as OutreachNotReadySummary;
  for (const item of items) {
    if (item.item_status !== 'not_ready') continue;
    const known = NOT_READY.find(({ reason }) => reason === item.reason?.trim());
    summary[known?.counter ?? 'notFound'] += 1;
  }
  return summary;
}
function notReadyPhrases(items: readonly OutreachPoolBatchItem[], pointsAction: string): string[] {
  const summary = summarizeNotReadyReasons(items);
  return NOT_READY.filter(({ counter }) => summary[counter] > 0).map(
    ({ counter, text }) => `${summary[counter]} ${text}${counter === 'insufficient' ? pointsAction : ''}`,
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

/**
 * The result message of a batch. `verb` is the label of its button, `pointsAction` is how this user gets more points.
 */
export function formatPoolBatchToast(
  verb: string,
  result: OutreachPoolBatchResult,
  pointsAction = '充值',
): PoolBatchToast {
  const { succeeded, failed, notReady, items, error, finished } = result;
  const total = totalOf(result);
  const rest = total - succeeded - failed - notReady;
  const details = [
    succeeded > 0 && `已${verb} ${succeeded} 家`,
    failed > 0 && `失败 ${failed} 家`,
    ...notReadyPhrases(items, pointsAction),
  ];

  if (error && !succeeded) return { kind: 'error', message: error };
  if (!finished) return warn(...details, '其余仍在处理，请稍后刷新查看');
  if (rest > 0) return warn(...details, `其余 ${rest} 家未处理`);
  if (notReady) return warn(...details);
  if (!failed) return { kind: 'success', message: total > 1 ? `已${verb} ${succeeded} 家` : `已${verb}` };

  // The service can report a lack of points as a failure, counted here, or as the reason why a company was not ready.
  const withoutPoints = items.filter((item) => item.error?.trim() === 'insufficient_points').length;
  const withoutPointsText = `${withoutPoints} 家因小鱼干不足未批准`;
  if (succeeded && !withoutPoints) return warn(`${verb}完成：成功 ${succeeded}`, `失败 ${failed}`);
  if (succeeded) {
    const others = failed - withoutPoints;
    return warn(`${verb}完成：成功 ${succeeded}`, withoutPointsText, others > 0 && `另有 ${others} 家失败`);
  }
  if (withoutPoints === failed)
    return {
      kind: 'error',
      message: withoutPoints > 1 ? withoutPointsText : `小鱼干不足，请${pointsAction}`,
    };
  return { kind: 'error', message: total > 1 ? `${verb}失败（${failed} 家）` : `${verb}失败` };
}
