import type { NoPayload } from '@/platform/event-map';

declare module '@/platform/event-map' {
  interface CrossPlatformEvents {
    background_check_quota_refresh: NoPayload;
    credit_done: NoPayload;
    /** These two are emitted by the phone client's App Store service. */
    'ios:wechatBlocksIosPurchase': NoPayload;
    'ios:appleSubscriptionBound': NoPayload;
  }
}

export const BACKGROUND_CHECK_QUOTA_REFRESH_EVENT = 'background_check_quota_refresh';
export const WECHAT_BLOCKS_IOS_PURCHASE_EVENT = 'ios:wechatBlocksIosPurchase';
export const APPLE_SUBSCRIPTION_BOUND_EVENT = 'ios:appleSubscriptionBound';
