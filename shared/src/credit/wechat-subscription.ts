import { apiCall, readBody, type ApiResult } from '@/core/http';
import { readCoded, type Coded } from './coded-answer';
import type { WechatSubscription } from './types';

export const WECHAT_SUBSCRIPTION_STATUS_LABEL: Readonly<Record<WechatSubscription['status'], string>> = {
  PENDING_SIGN: '待签约',
  SIGNED: '生效中',
  TERMINATED: '已结束',
};

const WECHAT_SUBSCRIPTION_NOT_FOUND_CODE = 43003;
const WECHAT_SUBSCRIPTION_ALREADY_TERMINATED_CODE = 43004;

const terminateWechatSubscription = async (): Promise<ApiResult<WechatSubscription | null>> =>
  readCoded(
    await apiCall<Coded<WechatSubscription>>('/recharge/subscriptions/wechat/terminate', {
      method: 'POST',
      headers: { 'Content-Type': 'application/json' },
    }),
    '取消自动续费失败',
  );

/** Ends the monthly payment; where there is none to end, that is done too. Read the account again after success. */
export async function cancelWechatSubscription(): Promise<ApiResult<WechatSubscription | null>> {
  const ended = await terminateWechatSubscription();
  return ended.error !== undefined &&
    (ended.errorCode === WECHAT_SUBSCRIPTION_NOT_FOUND_CODE ||
      ended.errorCode === WECHAT_SUBSCRIPTION_ALREADY_TERMINATED_CODE)
    ? { data: null, status: 200 }
    : ended;
}

/** Whether WeChat renews a membership at the moment. */
export async function getSignedWechatSubscription(): Promise<ApiResult<{ hasSignedSubscription: boolean }>> {
  const answer = await apiCall<{ data?: WechatSubscription }>('/recharge/subscriptions/me');
  if (answer.status === 404) return { data: { hasSignedSubscription: false }, status: 200 };
  return readBody(answer, ({ data }) => (data ? { hasSignedSubscription: true } : undefined));
}
