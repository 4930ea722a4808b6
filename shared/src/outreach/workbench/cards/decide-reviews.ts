import { reasonOf } from '@/core/errors';
import { confirmAgentReview } from '../../calls/reviews';
import type { OutreachAgentReview, ReviewFailure } from '../../model/review';
import {
  confirmWarningForToast,
  readPoolConfirmOutcome,
  resolveConfirmNotification,
  summarizePoolApproveAll,
  withWarning,
  type OutcomeNotice,
} from '../model/confirm-outcome';

const FAILED = '审核操作失败';
/** A successful decision, with its own notice text. */
interface Decision {
  action: string;
  message: string;
}
interface Company {
  agentId: number;
  companyId: number;
}

/** Confirms all proposals for a company one by one and returns a notice about the result. */
export async function confirmAllReviews(
  reviews: readonly OutreachAgentReview[],
  { agentId, companyId }: Company,
): Promise<OutcomeNotice> {
  const failures: ReviewFailure[] = [];
  const decisions: Decision[] = [];
  let warning = '';
  for (const { id } of reviews) {
    // Sequential, because a confirmation can also resolve the next proposal.
    const response = await confirmAgentReview(agentId, id, [companyId]);
    if (response.error !== undefined) {
      failures.push({
        company_basic_id: companyId,
        code: 'request_failed',
        message: reasonOf(response, FAILED),
      });
      continue;
    }
    const outcome = readPoolConfirmOutcome(response.data, companyId);
    if (outcome.ok)
      decisions.push({ action: outcome.action, message: resolveConfirmNotification(outcome).message });
    else failures.push(...outcome.failures);
    warning = confirmWarningForToast(outcome.warning, outcome.ok) || warning;
  }
  return withWarning(summarizeDecisions(decisions, failures), warning);
}

/** Merges all results into one notice. Results that differ from the request are named only if there are no others. */
export function summarizeDecisions(
  done: readonly Decision[],
  failures: readonly ReviewFailure[],
): OutcomeNotice {
  if (failures.length) return summarizePoolApproveAll({ succeeded: done.length, failures });
  const removed = done.filter(({ action }) => action === 'abnormal_removed');
  const elsewhere = done.filter(({ action }) => action === 'noop_other_agent');
  const [lastRemoved, lastElsewhere] = [removed.at(-1), elsewhere.at(-1)];
  if (lastRemoved) {
    const mixed = `已处理 ${done.length} 项，其中 ${removed.length} 项数据异常已移除`;
    return { tone: 'warning', message: removed.length === done.length ? lastRemoved.message : mixed };
  }
  if (lastElsewhere && elsewhere.length === done.length)
    return { tone: 'success', message: lastElsewhere.message };
  return summarizePoolApproveAll({ succeeded: done.length, failures });
}
