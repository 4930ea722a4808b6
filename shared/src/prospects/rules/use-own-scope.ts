import { useNavigationContext } from '@/navigation/navigation-context';

/** Whether the companies on show are the user's own, as far as the choice in the shell goes. */
export const useIsOwnScope = (): boolean =>
  useNavigationContext(
    ({ selectedOrgMemberUserId: member, userInfo }) => !member || member === userInfo?.user_id,
  );
