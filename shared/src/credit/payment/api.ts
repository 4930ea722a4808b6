import { apiCall, jsonRequest, readBody, readList, type ApiResult } from '@/core/http';

export type PayType = 'alipay' | 'wechat';

export type Purchase =
  | { kind: 'points'; packageCode: string; count: number }
  /** By contract WeChat pays it anew each month. */
  | { kind: 'member'; memberKey: string; way: 'contract' | 'single' };

export interface PointsPackage {
  package_code: string;
  package_name?: string | null;
  package_price: number;
  package_points: number;
  /** Its name in the phone's store. */
  ios_product_id?: string | null;
}

export interface PaymentOrder {
  /** What the code to scan holds. */
  payBody: string;
  bizOrderNo: string;
}

export const getPointsPackages = async (): Promise<ApiResult<{ items: PointsPackage[] }>> =>
  readList(
    await apiCall<{ data?: PointsPackage[] }>('/recharge/packages', {}, { package_type: 'FIXED_PACKAGE' }),
    ({ data }) => ({ items: data }),
  );

function orderRequest(purchase: Purchase, pay_type: PayType): [path: string, body: object] {
  if (purchase.kind === 'points')
    return ['package/pay', { package_code: purchase.packageCode, pay_type, count: purchase.count }];
  const { memberKey: member_key, way } = purchase;
  return way === 'contract'
    ? ['subscriptions/wechat/contract-order', { member_key }]
    : ['member/subscribe/pay', { member_key, pay_type }];
}

export async function createOrder(purchase: Purchase, payType: PayType): Promise<ApiResult<PaymentOrder>> {
  const [path, body] = orderRequest(purchase, payType);
  return readBody(
    await apiCall<{ data?: PaymentOrder }>(`/recharge/${path}`, jsonRequest('POST', body)),
    ({ data }) => (data?.payBody && data.bizOrderNo ? data : undefined),
    '生成支付订单失败，请稍后重试',
  );
}

/** "success", "failed", or anything else while it is open. */
export const getRechargeStatus = async (order_no: string): Promise<ApiResult<{ status: string }>> =>
  readBody(
    await apiCall<{ data?: { status: string } }>('/recharge/status', {}, { order_no }),
    ({ data }) => data,
  );
