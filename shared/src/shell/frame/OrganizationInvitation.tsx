import { useAutoOpen } from '@/design/overlay';
import { useAutoPopupSlot } from '@/routing/navigation-ui';
import { useNavigationContext } from '@/navigation/navigation-context';
import { OrgInvitationModal } from '../slots';

/** Asks an invited user whether to join, once no other automatic dialog is open. */
export function OrganizationInvitation() {
  const user = useNavigationContext((state) => state.userInfo);
  const refreshUserInfo = useNavigationContext((state) => state.refreshUserInfo);
  const isInvited = user?.org_status === 'pending' && typeof user.org_id === 'number';
  // Does not block other automatic dialogs if the dialog is not available.
  const mayOpen = useAutoPopupSlot('org_invite', isInvited && OrgInvitationModal.filled);
  const isVisible = useAutoOpen(mayOpen, OrgInvitationModal.preload);
  return isVisible && user?.org_id ? (
    <OrgInvitationModal
      visible
      orgId={user.org_id}
      orgName={user.org_name ?? ''}
      onCompleted={() => refreshUserInfo()}
    />
  ) : null;
}
