import { Suspense } from 'react';
import { useAuthContext } from '@/core/auth';
import { useOrgContext } from '@/team/store';
import { lazyPart } from '@/platform/lazy-part';
import { navigationContext, useNavigationContext } from '@/navigation/navigation-context';
import { useIsAdmin } from '../entries/use-is-admin';
import styles from './member-filter.module.css';

const OrgMemberChatFilter = lazyPart(async () => (await import('./OrgMemberChatFilter')).OrgMemberChatFilter);

interface MemberFilterProps {
  placeholder: string;
  /** Called when the user selects another member or returns to their own data. */
  onChange?: () => void;
}

/** Lets an administrator look at another member's chats or prospects. */
export function MemberFilter({ placeholder, onChange }: MemberFilterProps) {
  const navigationStore = navigationContext.useStoreApi();
  const isAdmin = useIsAdmin();
  const selectedUserId = useNavigationContext((state) => state.selectedOrgMemberUserId);
  const colorOf = useNavigationContext((state) => state.getAvatarBackgroundColor);
  const ownId = useAuthContext((auth) => auth.authData?.userId);
  const members = useOrgContext((state) => state.members);
  if (!isAdmin) return null;
  const select = (userId: string | null) => {
    navigationStore.getState().setSelectedOrgMemberUserId(userId);
    onChange?.();
  };
  return (
    <Suspense fallback={<div className={styles.filter} />}>
      <OrgMemberChatFilter
        members={members.filter((member) => member.user_id !== ownId)}
        selectedUserId={selectedUserId}
        onSelectUserId={select}
        getAvatarBackgroundColor={colorOf}
        placeholder={placeholder}
      />
    </Suspense>
  );
}
