import { readData } from '@/agents/calls/read-data';
import { apiCall, sendChange, type ApiResult } from '@/core/http';
import type { OutreachPoolMember } from '../model/member';
import type { OutreachAgentReview, PoolFillCandidate, ReviewOutcome } from '../model/review';
import { getOutreachPoolMemberDetail } from './members';

export const poolFillCompanies = ({ payload }: OutreachAgentReview): PoolFillCandidate[] =>
  Array.isArray(payload?.companies) ? payload.companies : [];

type ReviewId = OutreachAgentReview['id'];

/**
 * Without company ids the decision applies to all companies of the review. If its response is lost, it counts as failed; a decision
 * with ids counts as made if the first company no longer has the review.
 */
function decide(
  decision: 'confirm' | 'reject',
  agentId: number,
  reviewId: ReviewId,
  company_basic_ids: readonly number[] = [],
): Promise<ApiResult<ReviewOutcome>> {
  const [companyId] = company_basic_ids;
  return sendChange<ReviewOutcome, OutreachPoolMember>(
    'POST',
    `/agents/${agentId}/reviews/${encodeURIComponent(reviewId)}/${decision}`,
    company_basic_ids.length ? { company_basic_ids } : {},
    companyId === undefined
      ? 'followed'
      : {
          // A confirmed company is written to.
          isCostly: decision === 'confirm',
          read: () => getOutreachPoolMemberDetail(agentId, companyId),
          find: ({ reviews }) => {
            const isDecided = reviews?.every(({ id }) => id !== reviewId);
            return isDecided ? { review: { id: reviewId, kind: '' } } : undefined;
          },
        },
    {
      parse: (response) =>
        readData<ReviewOutcome>(response, '加载失败', (outcome) => (outcome.review ? outcome : undefined)),
    },
  );
}
export const confirmAgentReview = (agentId: number, reviewId: ReviewId, companyIds?: readonly number[]) =>
  decide('confirm', agentId, reviewId, companyIds);
export const rejectAgentReview = (agentId: number, reviewId: ReviewId, companyIds?: readonly number[]) =>
  decide('reject', agentId, reviewId, companyIds);

const replacePath = (agentId: number) => `/agents/${agentId}/outreach-pool/fill/replace`;
/** Requests a replacement for a proposed company. */
export const acceptPoolFillReplace = async (
  agentId: number,
  proposal: { review_id: number; company_basic_id: number },
): Promise<ApiResult<{ source_review_id: string }>> =>
  readData(await sendChange('POST', replacePath(agentId), proposal, 'repeatable'));
export const getPoolFillReplaceStatus = async (
  agentId: number,
  source_review_id: string,
): Promise<ApiResult<{ status: string }>> =>
  readData(await apiCall(`${replacePath(agentId)}/status`, {}, { source_review_id }));
