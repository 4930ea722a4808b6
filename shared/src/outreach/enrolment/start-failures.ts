import type { WorkflowStartItem } from '../model/enrolment';

const START_FAILURE_LABELS: Partial<Record<string, string>> = {
  no_contacts: '没有可用联系人',
  no_contact_email: '关键联系人没有邮箱，不能启动触达',
  company_access_denied: '无权访问该公司',
  invalid_company_basic_id: '无效的公司 ID',
  temporal_unavailable: '任务服务暂不可用',
};
const START_FAILED = '启动失败';

function labelStartFailure({ error = '', message = '' }: WorkflowStartItem): string {
  const code = error.trim();
  return START_FAILURE_LABELS[code] ?? (message.trim() || code || START_FAILED);
}

/** Lists each reason once, with the number of companies. */
export function summarizeFailureReasons(
  failed: readonly WorkflowStartItem[],
  fallback = START_FAILED,
): string {
  const counts = new Map<string, number>();
  for (const item of failed) {
    const label = labelStartFailure(item);
    counts.set(label, (counts.get(label) ?? 0) + 1);
  }
  const reasons = [...counts].map(([label, count]) => (count > 1 ? `${label}（${count}）` : label));
  return reasons.join('；') || fallback;
}
