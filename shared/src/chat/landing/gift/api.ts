import { apiCall, readBody, type ApiResult } from '@/core/http';

export const getMemberClaimStatus = async (): Promise<ApiResult<{ claimable?: boolean }>> =>
  readBody(
    await apiCall<{ data?: { claimable?: boolean } }>('/member-claim/status'),
    ({ data }) => data ?? undefined,
  );

export const claimMemberGift = async (): Promise<ApiResult<{ points?: number | string }>> =>
  readBody(
    await apiCall<{ data?: { points?: number | string } }>('/member-claim', {
      method: 'POST',
      headers: { 'Content-Type': 'application/json' },
    }),
    ({ data }) => data ?? {},
  );
