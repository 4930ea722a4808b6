import { apiCall, readBody, type ApiResult } from '@/core/http';

/** The user's App Store subscription. */
interface IosSubscription {
  /** "ACTIVE", "EXPIRED", "REVOKED", "GRACE_PERIOD". */
  status: string;
  renewal_date?: string | null;
}

export const getIosSubscription = async (): Promise<ApiResult<{ subscription: IosSubscription | null }>> =>
  readBody(
    await apiCall<{ data?: IosSubscription | null }>('/recharge/subscriptions/ios/me'),
    ({ data = null }) => ({ subscription: data }),
  );
