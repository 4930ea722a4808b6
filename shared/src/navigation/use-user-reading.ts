import { useStoredReading } from '@/core/reading';
import { useNavigationContext } from './navigation-context';

/** The user's record for `Loaded`. */
export const useUserReading = () =>
  useStoredReading(
    useNavigationContext((state) => state.userInfo),
    useNavigationContext((state) => state.userInfoFailed),
    useNavigationContext((state) => state.refreshUserInfo),
  );
