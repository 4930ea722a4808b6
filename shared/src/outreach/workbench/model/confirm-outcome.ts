import { number } from '@/core/http/read-record';
import { trimmedText } from '@/platform/read-value';
import type { OutreachAgentReview, ReviewFailure, ReviewOutcome } from '../../model/review';

const START_FAILURE_WARNING = '已入池，但部分公司启动任务失败';
const ABNORMAL_REMOVED_MESSAGE = '数据异常，已帮你移除，请重新补池';
const OTHER_AGENT_MESSAGE = '该公司已在其他助手中触达，审批已关闭';

type Kind = OutreachAgentReview['kind'];
/** The name of a failure. Only one kind of proposal adds a company to the pool. */
const failureName = (kind: Kind = 'outreach_pool_fill') =>
  kind === 'outreach_pool_fill' ? '未入池' : '未批准';
const defaultFailureMessage = (kind?: Kind) => `${failureName(kind)}，请稍后重试`;

type ConfirmFailure = Required<ReviewFailure>;
function normalizeFailure(failure: ReviewFailure, companyId: number): ConfirmFailure {
  const id = Number(failure.company_basic_id);
  return {
    company_basic_id: Number.isFinite(id) && id > 0 ? id : companyId,
    code: trimmedText(failure.code),
    message: trimmedText(failure.message),
  };
}
const uniqueMessages = (failures: readonly ReviewFailure[]): string =>
  [...new Set(failures.map(({ message }) => trimmedText(message)).filter(Boolean))].join('；');

/** The failures that a response lists for a company, or else its failed results. */
function failuresOf({ failures, results }: Partial<ReviewOutcome>, companyId: number): ConfirmFailure[] {
  const listed = (Array.isArray(failures) ? failures : [])
    .map((failure) => normalizeFailure(failure, companyId))
    .filter(({ company_basic_id }) => company_basic_id === companyId);
  if (listed.length) return listed;
  return (Array.isArray(results) ? results : [])
    .filter(({ ok, company_basic_id: id }) => ok === false && number(id ?? companyId) === companyId)
    .map((result) => normalizeFailure(result, companyId));
}

/** The result of a confirmation for one company. */
interface PoolConfirmOutcome {
  ok: boolean;
  failureMessage: string;
  failures: ConfirmFailure[];
  warning: string;
  /** "abnormal_removed" and "noop_other_agent": the service did something other than requested. */
  action: string;
  successMessage: string;
}
export function readPoolConfirmOutcome(
  response: Partial<ReviewOutcome>,
  companyId: number,
): PoolConfirmOutcome {
  const failures = failuresOf(response, companyId);
  const results = Array.isArray(response.results) ? response.results : [];
  const result = results.find(({ company_basic_id }) => number(company_basic_id) === companyId);
  return {
    ok: !failures.length,
    failureMessage: failures.length
      ? uniqueMessages(failures) || defaultFailureMessage(response.review?.kind)
      : '',
    failures,
    warning: trimmedText(response.warning),
    action: trimmedText(result?.action),
    successMessage: trimmedText(result?.message),
  };
}

/** The service's warning, without the one about failed starts if the confirmation succeeded (`ok`). */
export function confirmWarningForToast(warning: unknown, ok: boolean): string {
  const text = trimmedText(warning);
  return ok && text === START_FAILURE_WARNING ? '' : text;
}

export interface OutcomeNotice {
  tone: 'success' | 'warning' | 'error';
  message: string;
}
/** Merges the warning into the notice, since a second toast would replace the first. */
export const withWarning = ({ tone, message }: OutcomeNotice, warning: string): OutcomeNotice =>
  warning
    ? { tone: tone === 'success' ? 'warning' : tone, message: `${message}；${warning}` }
    : { tone, message };
export function resolveConfirmNotification({
  action,
  successMessage,
}: Pick<PoolConfirmOutcome, 'action' | 'successMessage'>): OutcomeNotice {
  if (action === 'abnormal_removed')
    return { tone: 'warning', message: successMessage || ABNORMAL_REMOVED_MESSAGE };
  if (action === 'noop_other_agent')
    return { tone: 'success', message: successMessage || OTHER_AGENT_MESSAGE };
  return { tone: 'success', message: '已处理待审批项' };
}

export function summarizePoolApproveAll({
  succeeded,
  failures,
  kind,
}: {
  succeeded: number;
  failures: readonly ReviewFailure[];
  kind?: Kind | undefined;
}): OutcomeNotice {
  if (!failures.length) return { tone: 'success', message: `已批准 ${succeeded} 项待审批内容` };
  const reason = uniqueMessages(failures) || defaultFailureMessage(kind);
  return succeeded > 0
    ? { tone: 'warning', message: `${succeeded} 成功 / ${failures.length} ${failureName(kind)}（${reason}）` }
    : { tone: 'error', message: `${failures.length} 项${failureName(kind)}（${reason}）` };
}
