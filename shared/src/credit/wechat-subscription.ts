import { apiCall, readBody, type ApiResult } from '@/core/http';
import { readCoded, type Coded } from './coded-answer';
import type { WechatSubscription } from './types';

export const WECHAT_SUBSCRIPTION_STATUS_LABEL: Readonly<Record<WechatSubscription['status'], string>> = {
  PENDING_SIGN: '待签约',
  SIGNED: '生效中',
  TERMINATED: '已结束',
};

/** There is none, or it has ended already. */
const NOTHING_TO_END: readonly (number | undefined)[] = [43003, 43004];

/** Ends the monthly payment. Read the account again after success. */
export async function cancelWechatSubscription(): Promise<ApiResult<WechatSubscription | null>> {
  const answer = await apiCall<Coded<WechatSubscription>>('/recharge/subscriptions/wechat/terminate', {
    method: 'POST',
  });
  const ended = readCoded(answer, '取消自动续费失败');
  return ended.error !== undefined && NOTHING_TO_END.includes(ended.errorCode)
    ? { data: null, status: 200 }
    : ended;
}

/** Whether WeChat renews a membership at the moment. */
export async function hasWechatContract(): Promise<ApiResult<{ isSigned: boolean }>> {
  const answer = await apiCall<{ data?: WechatSubscription }>('/recharge/subscriptions/me');
  if (answer.status === 404) return { data: { isSigned: false }, status: 200 };
  return readBody(answer, ({ data }) => (data ? { isSigned: true } : undefined));
}
