import { useState } from 'react';
import { isStateUnknown } from '@/core/http/read-before';
import { showGlobalErrorNotice, useToast } from '@/design/theme';
import { emitCrossPlatformEvent } from '@/platform/events';
import { useStillOpen } from '@/platform/use-still-open';
import { useUnderWay } from '@/platform/under-way';
import { readUnanswered } from '../../calls/members';
import { confirmAgentReview, rejectAgentReview } from '../../calls/reviews';
import { OUTREACH_POOL_REFRESH_EVENT } from '../../events';
import type { OutreachAgentReview } from '../../model/review';
import {
  confirmWarningForToast,
  readPoolConfirmOutcome,
  resolveConfirmNotification,
  withWarning,
  type OutcomeNotice,
} from '../model/confirm-outcome';
import { confirmAllReviews } from './decide-reviews';
import { reviewsOfAdvice } from '../model/reviews';
import type { PoolCardProps } from './props';

const FALLBACK = { fallback: '审核操作失败' };
/** What a card is doing: with one proposal, or with all of them. */
type Work = { deed: 'confirm' | 'reject'; reviewId: OutreachAgentReview['id'] } | { deed: 'all' };

/** The user's answers to what the assistant proposes for a company. One at a time. */
export function useReviewDecisions({ member, agentId, act }: PoolCardProps) {
  const toast = useToast();
  /** Why a proposal could not be carried out. */
  const [failures, setFailures] = useState<Readonly<Record<string, string>>>({});
  const company = member.company_basic_id;
  const { doing: work, run: doOnce } = useUnderWay<Work>(`reviews ${agentId} ${company}`);
  const isOpen = useStillOpen();

  const tell = ({ tone, message }: OutcomeNotice) =>
    tone === 'error' ? showGlobalErrorNotice({ error: message }, FALLBACK) : toast[tone](message);
  const refreshBoard = async () => {
    if (isOpen()) await act.onResolved?.();
    // The board that the user has come back to still offers it.
    else emitCrossPlatformEvent(OUTREACH_POOL_REFRESH_EVENT, { agentId });
  };
  /** `decide` gives false when nothing has changed at the service. */
  const run = (next: Work, decide: () => Promise<boolean>) =>
    doOnce(next, async () => {
      if (!(await decide())) return;
      // Most decisions let the company join its pool or leave it, which its own lists show.
      emitCrossPlatformEvent('customer:refreshCompanies');
      await refreshBoard();
    });

  /** A customer who has replied since the card was drawn is not given back to the pool. */
  const mayConfirm = async (reviews: readonly OutreachAgentReview[], again: () => unknown) => {
    if (!reviews.some(({ kind }) => kind === 'outreach_reject')) return true;
    const now = await readUnanswered(agentId, member);
    if (now.error === undefined) return true;
    const isUnknown = isStateUnknown(now);
    showGlobalErrorNotice(now, { ...FALLBACK, ...(isUnknown ? { onRetry: again } : {}) });
    if (!isUnknown) await refreshBoard();
    return false;
  };

  const confirm = (review: OutreachAgentReview): Promise<unknown> =>
    run({ deed: 'confirm', reviewId: review.id }, async () => {
      if (!(await mayConfirm([review], () => confirm(review)))) return false;
      const answer = await confirmAgentReview(agentId, review.id, [company]);
      if (answer.error !== undefined) {
        showGlobalErrorNotice(answer, FALLBACK);
        return false;
      }
      const outcome = readPoolConfirmOutcome(answer.data, company);
      setFailures((now) => ({ ...now, [review.id]: outcome.message }));
      if (!outcome.ok) {
        showGlobalErrorNotice({ error: outcome.message }, FALLBACK);
        return true;
      }
      const warning = confirmWarningForToast(outcome.warning, true);
      tell(withWarning(resolveConfirmNotification(outcome), warning));
      return true;
    });
  const reject = (review: OutreachAgentReview) =>
    run({ deed: 'reject', reviewId: review.id }, async () => {
      const answer = await rejectAgentReview(agentId, review.id, [company]);
      if (answer.error !== undefined) {
        showGlobalErrorNotice(answer, FALLBACK);
        return false;
      }
      toast.success(review.payload?.plan_failure ? '已重新触发规划' : '已拒绝待审批项');
      return true;
    });
  const confirmAll = (): Promise<unknown> =>
    run({ deed: 'all' }, async () => {
      const reviews = reviewsOfAdvice(member);
      if (!(await mayConfirm(reviews, confirmAll))) return false;
      tell(await confirmAllReviews(reviews, { agentId, companyId: company }));
      return true;
    });
  const isAt = (deed: 'confirm' | 'reject', { id }: OutreachAgentReview) =>
    work?.deed === deed && work.reviewId === id;
  return {
    confirm,
    reject,
    confirmAll,
    failures,
    isAt,
    isWorking: work !== undefined,
    isAtAll: work?.deed === 'all',
  };
}
