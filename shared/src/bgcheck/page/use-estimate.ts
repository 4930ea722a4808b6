import { useEffect, useState } from 'react';
import { useCreditContext, useCreditStore } from '@/credit/store';
import { estimateBilling, type BillingEstimate } from '../rules/billing';
import type { Confirmation } from '../state/types';

const READING = '正在读取剩余额度…';

/** The costs of a confirmation. The quota is read again for each one, since free checks may be used up meanwhile. */
export function useEstimate(confirmation: Confirmation | null): BillingEstimate {
  const credit = useCreditStore();
  const quota = useCreditContext((state) => state.backgroundCheckQuota);
  const [lastRead, setLastRead] = useState<{ confirmation: Confirmation; hasQuota: boolean }>();
  useEffect(() => {
    if (!confirmation) return;
    const reading = credit.getState().refreshBackgroundCheckQuota();
    void reading.then((hasQuota) => setLastRead({ confirmation, hasQuota }));
  }, [confirmation, credit]);
  const count = confirmation?.companies.length ?? 0;
  // Enterprise users are not charged, whatever is left.
  if (quota?.is_enterprise) return estimateBilling(count, quota);
  if (lastRead?.confirmation !== confirmation) return { ...estimateBilling(count, null), text: READING };
  return estimateBilling(count, lastRead.hasQuota ? quota : null);
}
