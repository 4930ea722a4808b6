import { apiCall, JSON_TYPE, readBody, sendChange, type ApiResult } from '@/core/http';
import { readEnvelope, type Envelope } from './envelope';
import type { WechatSubscription } from './types';

export const WECHAT_SUBSCRIPTION_STATUS_LABEL: Readonly<Record<WechatSubscription['status'], string>> = {
  PENDING_SIGN: '待签约',
  SIGNED: '生效中',
  TERMINATED: '已结束',
};

const WECHAT_SUBSCRIPTION_NOT_FOUND_CODE = 43003;
const WECHAT_SUBSCRIPTION_ALREADY_TERMINATED_CODE = 43004;

const terminateWechatSubscription = (): Promise<ApiResult<WechatSubscription | null>> =>
  sendChange(
    'POST',
    '/recharge/subscriptions/wechat/terminate',
    null,
    {
      isCostly: false,
      read: getSignedWechatSubscription,
      find: ({ hasSignedSubscription }) => (hasSignedSubscription ? undefined : null),
    },
    {
      headers: JSON_TYPE,
      parse: (response: ApiResult<Envelope<WechatSubscription>>) =>
        readEnvelope(response, '取消自动续费失败'),
    },
  );

/** Cancels the monthly subscription; succeeds if there is none. The caller must refresh the account afterwards. */
export async function cancelWechatSubscription(): Promise<ApiResult<WechatSubscription | null>> {
  const response = await terminateWechatSubscription();
  return response.error !== undefined &&
    (response.errorCode === WECHAT_SUBSCRIPTION_NOT_FOUND_CODE ||
      response.errorCode === WECHAT_SUBSCRIPTION_ALREADY_TERMINATED_CODE)
    ? { data: null, status: 200 }
    : response;
}

/** Whether the user has a membership that WeChat renews. */
export async function getSignedWechatSubscription(): Promise<ApiResult<{ hasSignedSubscription: boolean }>> {
  const response = await apiCall<{ data?: WechatSubscription }>('/recharge/subscriptions/me');
  if (response.status === 404) return { data: { hasSignedSubscription: false }, status: 200 };
  return readBody(response, ({ data }) => (data ? { hasSignedSubscription: true } : undefined));
}
