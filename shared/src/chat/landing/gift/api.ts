import { apiCall, readBody, type ApiResult } from '@/core/http';
import { resolveOutcome } from '@/core/http/lost-response';

export const getMemberClaimStatus = async (): Promise<ApiResult<{ claimable?: boolean }>> =>
  readBody(
    await apiCall<{ data?: { claimable?: boolean } }>('/member-claim/status'),
    ({ data }) => data ?? undefined,
  );

/**
 * Claims the gift. After a lost response the status is checked: if the gift is no longer claimable it has
 * arrived, with an unknown number of points.
 */
export const claimMemberGift = async (): Promise<ApiResult<{ points?: number | string }>> =>
  resolveOutcome<{ points?: number | string }, { claimable?: boolean }>(
    readBody(
      await apiCall<{ data?: { points?: number | string } }>('/member-claim', {
        method: 'POST',
        headers: { 'Content-Type': 'application/json' },
      }),
      ({ data }) => data ?? {},
    ),
    getMemberClaimStatus,
    ({ claimable }) => (claimable === false ? {} : undefined),
  );
