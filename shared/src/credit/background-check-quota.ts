import { textOrNull } from '@/platform/read-value';
import type { BackgroundCheckQuota } from './types';

/** Used if the service sends no valid price. */
const FALLBACK_PRICE = 10;

/** Reads the quota from a response; null if there is none. */
export function normalizeQuota(payload: unknown): BackgroundCheckQuota | null {
  if (typeof payload !== 'object' || payload === null) return null;
  const fields = payload as Record<string, unknown>;
  const [remaining, total, price] = ['free_remaining', 'free_total', 'point_price'].map((name) =>
    Number(fields[name]),
  ) as [number, number, number];
  if (Number.isNaN(remaining) || Number.isNaN(total)) return null;
  return {
    free_remaining: Math.max(0, remaining),
    free_total: Math.max(0, total),
    point_price: price >= 0 ? price : FALLBACK_PRICE,
    expire_at: textOrNull(fields['expire_at']),
    next_expire_at: textOrNull(fields['next_expire_at']),
    is_enterprise: fields['is_enterprise'] === true,
  };
}
