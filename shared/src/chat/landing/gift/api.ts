import { apiCall, JSON_TYPE, readBody, sendChange, type ApiResult } from '@/core/http';

export const getMemberClaimStatus = async (): Promise<ApiResult<{ claimable?: boolean }>> =>
  readBody(
    await apiCall<{ data?: { claimable?: boolean } }>('/member-claim/status'),
    ({ data }) => data ?? undefined,
  );

const GIFT = 'gift';
/**
 * Claims the gift. After a lost response the status is checked: if the gift is no longer claimable it has
 * arrived, with an unknown number of points.
 */
export const claimMemberGift = (): Promise<ApiResult<{ points?: number | string }>> =>
  sendChange<{ points?: number | string }, { claimable?: boolean }>(
    'POST',
    '/member-claim',
    null,
    {
      isCostly: false,
      read: getMemberClaimStatus,
      idsOf: ({ claimable }) => (claimable === false ? [GIFT] : []),
      find: ({ claimable }, isNew) => (claimable === false && isNew(GIFT) ? {} : undefined),
    },
    {
      headers: JSON_TYPE,
      parse: (response: ApiResult<{ data?: { points?: number | string } }>) =>
        readBody(response, ({ data }) => data ?? {}),
    },
  );
