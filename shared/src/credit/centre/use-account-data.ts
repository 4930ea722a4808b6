import { useReading, useStoredReading } from '@/core/reading';
import { navigationContext } from '@/navigation/navigation-context';
import { useCreditContext } from '../store';

/** Refreshes the account when the membership centre opens. Known data is available immediately. */
export function useAccountData() {
  const isLoaded = useCreditContext((state) => state.creditLoaded);
  const refreshCredit = useCreditContext((state) => state.refreshCredit);
  const refreshQuota = useCreditContext((state) => state.refreshBackgroundCheckQuota);
  const navigation = navigationContext.useStoreApi();
  /** The centre shows the user's name, which the sidebar reads. */
  const retryUser = async () => {
    const { userInfoFailed, refreshUserInfo } = navigation.getState();
    if (userInfoFailed) await refreshUserInfo();
    return !navigation.getState().userInfoFailed;
  };
  const { failure, retry } = useReading(['credit', 'figures'], async () => {
    const results = await Promise.all([refreshCredit(), refreshQuota(), retryUser()]);
    return results.every(Boolean) ? { data: true, status: 200 } : { error: '加载失败', status: 500 };
  });
  return useStoredReading(isLoaded || null, failure, retry);
}
