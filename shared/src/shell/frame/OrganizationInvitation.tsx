import { useAutoOpen } from '@/design/overlay';
import { useAutoPopupSlot } from '@/routing/navigation-ui';
import { useNavigationContext } from '@/navigation/navigation-context';
import { OrgInvitationModal } from '../slots';

/** Asks an invited user whether to join, once it is its turn. */
export function OrganizationInvitation() {
  const user = useNavigationContext((state) => state.userInfo);
  const refreshUserInfo = useNavigationContext((state) => state.refreshUserInfo);
  const isInvited = user?.org_status === 'pending' && typeof user.org_id === 'number';
  // An invitation that nothing can ask about yet must not keep others waiting.
  const isItsTurn = useAutoPopupSlot('org_invite', isInvited && OrgInvitationModal.filled);
  const isShown = useAutoOpen(isItsTurn, OrgInvitationModal.preload);
  return isShown && user?.org_id ? (
    <OrgInvitationModal
      visible
      orgId={user.org_id}
      orgName={user.org_name ?? ''}
      onCompleted={() => refreshUserInfo()}
    />
  ) : null;
}
