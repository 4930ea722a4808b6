import { useReading, useStoredReading } from '@/core/reading';
import { useCreditContext } from '../store';

/** Refreshes the account when the membership centre opens. Known data is available immediately. */
export function useAccountData() {
  const isLoaded = useCreditContext((state) => state.creditLoaded);
  const refreshCredit = useCreditContext((state) => state.refreshCredit);
  const refreshQuota = useCreditContext((state) => state.refreshBackgroundCheckQuota);
  const { failure, retry } = useReading(['credit', 'figures'], async () => {
    const results = await Promise.all([refreshCredit(), refreshQuota()]);
    return results.every(Boolean) ? { data: true, status: 200 } : { error: '加载失败', status: 500 };
  });
  return useStoredReading(isLoaded || null, failure, retry);
}
