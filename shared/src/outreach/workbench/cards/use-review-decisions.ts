import { useState } from 'react';
import { isSafeToRetry } from '@/core/http/read-before-action';
import { showGlobalErrorNotice, useToast } from '@/design/theme';
import { emitCrossPlatformEvent } from '@/platform/events';
import { pause, TIME_TO_NOTICE_MS } from '@/platform/pause';
import { useIsMounted } from '@/platform/use-is-mounted';
import { usePendingAction } from '@/platform/pending-action';
import { readIfNotReplied } from '../../calls/members';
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
/** The running decision: on one proposal, or on all. */
type Work = { action: 'confirm' | 'reject'; reviewId: OutreachAgentReview['id'] } | { action: 'all' };

/** Confirms or rejects the assistant's proposals for a company, one at a time. */
export function useReviewDecisions({ member, agentId, actions }: PoolCardProps) {
  const toast = useToast();
  /** Error texts by proposal; empty after a success. */
  const [failures, setFailures] = useState<Readonly<Record<string, string>>>({});
  const companyId = member.company_basic_id;
  const { pending: work, run: runExclusive } = usePendingAction<Work>(`reviews ${agentId} ${companyId}`);
  const isStillOpen = useIsMounted();

  const showNotice = ({ tone, message }: OutcomeNotice) =>
    tone === 'error' ? showGlobalErrorNotice({ error: message }, FALLBACK) : toast[tone](message);
  const refreshBoard = async () => {
    if (isStillOpen()) await actions.onResolved();
    // The user may have left and reopened the board, which still shows the proposal.
    else emitCrossPlatformEvent(OUTREACH_POOL_REFRESH_EVENT, { agentId });
  };
  /** `decide` resolves to false if nothing has changed at the service. */
  const run = (decision: Work, decide: () => Promise<boolean>) =>
    runExclusive(decision, async () => {
      if (!(await decide())) return;
      // Most decisions move the company into or out of the pool, so the prospects' lists reload.
      emitCrossPlatformEvent('customer:refreshCompanies');
      await refreshBoard();
    });

  /** Shows a notice and returns false if the company would be returned to 公海 although the customer has replied since. */
  const canConfirm = async (reviews: readonly OutreachAgentReview[], onRetry: () => unknown) => {
    if (!reviews.some(({ kind }) => kind === 'outreach_reject')) return true;
    const response = await readIfNotReplied(agentId, member);
    if (response.error === undefined) return true;
    const canRetry = isSafeToRetry(response);
    showGlobalErrorNotice(response, { ...FALLBACK, onRetry: canRetry ? onRetry : undefined });
    if (canRetry) return false;
    await refreshBoard();
    await pause(TIME_TO_NOTICE_MS);
    return false;
  };

  const confirm = (review: OutreachAgentReview): Promise<unknown> =>
    run({ action: 'confirm', reviewId: review.id }, async () => {
      if (!(await canConfirm([review], () => confirm(review)))) return false;
      const response = await confirmAgentReview(agentId, review.id, [companyId]);
      if (response.error !== undefined) {
        showGlobalErrorNotice(response, FALLBACK);
        return false;
      }
      const outcome = readPoolConfirmOutcome(response.data, companyId);
      setFailures((current) => ({ ...current, [review.id]: outcome.failureMessage }));
      if (!outcome.ok) {
        showGlobalErrorNotice({ error: outcome.failureMessage }, FALLBACK);
        return true;
      }
      const warning = confirmWarningForToast(outcome.warning, outcome.ok);
      showNotice(withWarning(resolveConfirmNotification(outcome), warning));
      return true;
    });
  const reject = (review: OutreachAgentReview) =>
    run({ action: 'reject', reviewId: review.id }, async () => {
      const response = await rejectAgentReview(agentId, review.id, [companyId]);
      if (response.error !== undefined) {
        showGlobalErrorNotice(response, FALLBACK);
        return false;
      }
      toast.success(review.payload?.plan_failure ? '已重新触发规划' : '已拒绝待审批项');
      return true;
    });
  const confirmAll = (): Promise<unknown> =>
    run({ action: 'all' }, async () => {
      const reviews = reviewsOfAdvice(member);
      if (!(await canConfirm(reviews, confirmAll))) return false;
      showNotice(await confirmAllReviews(reviews, { agentId, companyId }));
      return true;
    });
  const isRunning = (action: 'confirm' | 'reject', { id }: OutreachAgentReview) =>
    work?.action === action && work.reviewId === id;
  return {
    confirm,
    reject,
    confirmAll,
    failures,
    isRunning,
    isBusy: work !== undefined,
    isConfirmingAll: work?.action === 'all',
  };
}
