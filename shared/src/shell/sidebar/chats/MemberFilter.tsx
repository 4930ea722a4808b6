import { Suspense } from 'react';
import { useAuthContext } from '@/core/auth';
import { useOrgContext } from '@/team/store';
import { lazyPart } from '@/platform/lazy-part';
import { navigationContext } from '@/navigation/navigation-context';
import { useNavigationContext } from '@/navigation/navigation-context';
import { createTempChatConversation } from '@/navigation/new-chat';
import { useIsAdmin } from '../entries/use-is-admin';
import { useSidebarStore } from '../sidebar-store';
import styles from './member-filter.module.css';

const OrgMemberChatFilter = lazyPart(async () => (await import('./OrgMemberChatFilter')).OrgMemberChatFilter);

/** Lets an administrator look at another member's chats or prospects. */
export function MemberFilter({ placeholder }: { placeholder: string }) {
  const shell = navigationContext.useStoreApi();
  const sidebar = useSidebarStore();
  const isAdmin = useIsAdmin();
  const selectedUserId = useNavigationContext((state) => state.selectedOrgMemberUserId);
  const colorOf = useNavigationContext((state) => state.getAvatarBackgroundColor);
  const ownId = useAuthContext((auth) => auth.authData?.userId);
  const members = useOrgContext((state) => state.members);
  if (!isAdmin) return null;
  const select = (userId: string | null) => {
    const { setSelectedOrgMemberUserId, onConversationSelect, onFileSelect } = shell.getState();
    setSelectedOrgMemberUserId(userId);
    if (sidebar.getState().activeMainNav !== 'chat') return;
    onConversationSelect(createTempChatConversation());
    onFileSelect(null);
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
