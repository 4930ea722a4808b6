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
/** Something that was done, and what the user would be told of it alone. */
interface Decision {
  action: string;
  message: string;
}
interface Company {
  agentId: number;
  companyId: number;
}

/** Confirms all that is proposed for a company, one after the other; gives what the user is told. */
export async function confirmAllReviews(
  reviews: readonly OutreachAgentReview[],
  { agentId, companyId }: Company,
): Promise<OutcomeNotice> {
  const failures: ReviewFailure[] = [];
  const done: Decision[] = [];
  let warning = '';
  for (const { id } of reviews) {
    // One decision may settle the next.
    const answer = await confirmAgentReview(agentId, id, [companyId]);
    if (answer.error !== undefined) {
      failures.push({
        company_basic_id: companyId,
        code: 'request_failed',
        message: reasonOf(answer, FAILED),
      });
      continue;
    }
    const outcome = readPoolConfirmOutcome(answer.data, companyId);
    if (outcome.ok)
      done.push({ action: outcome.action, message: resolveConfirmNotification(outcome).message });
    else failures.push(...outcome.failures);
    warning = confirmWarningForToast(outcome.warning, outcome.ok) || warning;
  }
  return withWarning(summarizeDecisions(done, failures), warning);
}

/** One sentence for all. What was done in another way than asked is named when nothing else was done. */
export function summarizeDecisions(
  done: readonly Decision[],
  failures: readonly ReviewFailure[],
): OutcomeNotice {
  const removed = done.filter(({ action }) => action === 'abnormal_removed');
  const elsewhere = done.filter(({ action }) => action === 'noop_other_agent');
  const isSpecial = !failures.length && removed.length + elsewhere.length === done.length;
  const removal = removed.at(-1);
  if (removal && !failures.length)
    return {
      tone: 'warning',
      message:
        isSpecial && removed.length === done.length
          ? removal.message
          : `已处理 ${done.length} 项，其中 ${removed.length} 项数据异常已移除`,
    };
  const last = elsewhere.at(-1);
  return isSpecial && last
    ? { tone: 'success', message: last.message }
    : summarizePoolApproveAll({ succeeded: done.length, failures });
}
