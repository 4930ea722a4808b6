import { apiCall, readBody, type ApiResult } from '@/core/http';
import { resolveOutcome } from '@/core/http/lost-response';

export const getMemberClaimStatus = async (): Promise<ApiResult<{ claimable?: boolean }>> =>
  readBody(
    await apiCall<{ data?: { claimable?: boolean } }>('/member-claim/status'),
    ({ data }) => data ?? undefined,
  );

/** Takes a gift that waits. One that waits no longer has arrived, though nobody says with how many points. */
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
