import { isSwitchedOn } from '@/core/settings';
import { readUtc, useIsBefore } from '@/platform/time';
import { getAppStore } from './phone/app-store';
import { useCreditContext } from './store';

/** The end of this user's discount for the first month; null if there is none or it has ended. */
export function useDiscountEnd(): number | null {
  const end = useCreditContext(
    ({ account }) => readUtc(account?.package_discount_expire_at)?.getTime() ?? Number.NaN,
  );
  const isOpen = useIsBefore(end);
  // The App Store has its own prices.
  return isOpen && isSwitchedOn('ENABLE_MONTHLY_PRICE') && !getAppStore() ? end : null;
}
