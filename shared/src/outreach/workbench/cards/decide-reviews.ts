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

/** Confirms proposals of one kind for a company one by one and returns a notice about the result. */
export async function confirmAllReviews(
  reviews: readonly OutreachAgentReview[],
  { agentId, companyId }: Company,
): Promise<OutcomeNotice> {
  const failures: ReviewFailure[] = [];
  const decisions: Decision[] = [];
  let warning = '';
  for (const { id } of reviews) {
    const response = await confirmAgentReview(agentId, id, [companyId]);
    // A confirmation can also resolve the next proposal, for example if the customer has replied twice.
    if (response.status === 404 && decisions.length) continue;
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
  return withWarning(summarizeDecisions(decisions, failures, reviews[0]?.kind), warning);
}

/** Merges all results into one notice. */
export function summarizeDecisions(
  done: readonly Decision[],
  failures: readonly ReviewFailure[],
  kind: OutreachAgentReview['kind'] | undefined,
): OutcomeNotice {
  const countOf = (wanted: string) => done.filter(({ action }) => action === wanted).length;
  const last = done.at(-1);
  if (last && !failures.length) {
    const removed = countOf('abnormal_removed');
    if (removed === done.length) return { tone: 'warning', message: last.message };
    if (removed)
      return { tone: 'warning', message: `已处理 ${done.length} 项，其中 ${removed} 项数据异常已移除` };
    if (countOf('noop_other_agent') === done.length) return { tone: 'success', message: last.message };
  }
  return summarizePoolApproveAll({ succeeded: done.length, failures, kind });
}
