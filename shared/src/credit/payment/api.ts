/*
 * Wraps the recharge endpoints for packages, orders and order status. A purchase and a pay type
 * enter through one function, which picks one of three POST endpoints. All three share one parser,
 * so callers get the same pair of code content and order number whatever was bought. That order
 * number is then the key for asking the status.
 */
import { apiCall, readBody, readList, sendChange, type ApiResult } from '@/core/http';
import { listOf, number, record, text } from '@/core/http/read-record';

export type PayType = 'alipay' | 'wechat';

export type Purchase =
  | { kind: 'points'; packageCode: string; count: number }
  /** "contract" is a subscription that WeChat renews each month, "single" a payment for one period. */
  | { kind: 'member'; memberKey: string; way: 'contract' | 'single' };

export interface PointsPackage {
  package_code: string;
  package_name?: string | null;
  package_price: number;
  package_points: number;
  /** The product id in the App Store. */
  ios_product_id?: string | null;
}

export interface PaymentOrder {
  /** The content of the QR code that the user scans to pay. */
  payBody: string;
  bizOrderNo: string;
}

/**
 * The required list matches the fields that the interface declares without a question mark.
 */
const readPackages = listOf(
  record<PointsPackage>(
    {
      package_code: text,
      package_name: text,
      package_price: number,
      package_points: number,
      ios_product_id: text,
    },
    { required: ['package_code', 'package_price', 'package_points'] },
  ),
);
export const getRechargePackages = async (): Promise<ApiResult<{ items: PointsPackage[] }>> =>
  readList(
    await apiCall<{ data?: unknown }>('/recharge/packages', {}, { package_type: 'FIXED_PACKAGE' }),
    ({ data }) => ({ items: readPackages(data) }),
  );

/**
 * An order needs both fields non-empty: without the content nothing can be scanned, and without
 * the number its payment could not be polled. Otherwise the selector yields undefined, and the
 * fallback text is handed over with it.
 */
const readOrder = {
  parse: (response: ApiResult<{ data?: PaymentOrder }>): ApiResult<PaymentOrder> =>
    readBody(
      response,
      ({ data }) => (data?.payBody && data.bizOrderNo ? data : undefined),
      '生成支付订单失败，请稍后重试',
    ),
};
const createRechargePackagePay = (package_code: string, count: number, pay_type: PayType) =>
  sendChange('POST', '/recharge/package/pay', { package_code, pay_type, count }, 'once', readOrder);
const createRechargeMemberSubscribePay = (member_key: string, pay_type: PayType) =>
  sendChange('POST', '/recharge/member/subscribe/pay', { member_key, pay_type }, 'once', readOrder);
const createWechatMonthlyContractOrder = (member_key: string) =>
  sendChange('POST', '/recharge/subscriptions/wechat/contract-order', { member_key }, 'once', readOrder);

export function createOrder(purchase: Purchase, payType: PayType): Promise<ApiResult<PaymentOrder>> {
  if (purchase.kind === 'points')
    return createRechargePackagePay(purchase.packageCode, purchase.count, payType);
  // The contract endpoint gets only the member key, so payType has no effect here: "alipay" with
  // way "contract" still posts to the WeChat endpoint.
  return purchase.way === 'contract'
    ? createWechatMonthlyContractOrder(purchase.memberKey)
    : createRechargeMemberSubscribePay(purchase.memberKey, payType);
}

interface RechargeStatus {
  /** "success", "failed", or any other value while pending. */
  status: string;
}
export const getRechargeStatus = async (order_no: string): Promise<ApiResult<RechargeStatus>> =>
  readBody(
    await apiCall<{ data?: RechargeStatus }>('/recharge/status', {}, { order_no }),
    ({ data }) => data,
  );
