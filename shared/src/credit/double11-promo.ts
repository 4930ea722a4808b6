import { useIsBefore } from '@/platform/time';

export const DOUBLE11_DISCOUNT_LABEL = '双11钜惠 最高立省2,133元';
const DOUBLE11_END = Date.parse('2026-11-11T23:59:59+08:00');

/** Whether the promotion is running. Updates when it ends, without a reload. */
export const useDouble11PromoWindow = (): boolean => useIsBefore(DOUBLE11_END);
