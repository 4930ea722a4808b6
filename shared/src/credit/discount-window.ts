import { isSwitchedOn } from '@/core/settings';
import { readUtc, useIsBefore } from '@/platform/time';
import { phoneStore } from './phone/phone-store';
import { useCreditContext } from './store';

/** When this user's lower price of a first month ends; null for whom there is none, and from that moment on. */
export function useDiscountEnd(): number | null {
  const end = useCreditContext(
    ({ account }) => readUtc(account?.package_discount_expire_at)?.getTime() ?? Number.NaN,
  );
  const isOpen = useIsBefore(end);
  // The phone's store has prices of its own.
  return isOpen && isSwitchedOn('ENABLE_MONTHLY_PRICE') && !phoneStore() ? end : null;
}
