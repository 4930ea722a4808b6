import { OrganizationInvitation } from '@/shell/frame/OrganizationInvitation';
import { PhoneBinding } from '@/shell/frame/SidebarFrame';
import { useNavigationContext } from '@/navigation/navigation-context';
import { ChatWindow } from '../ChatWindow';

/** The open chat on a phone-wide page, with what asks for its user's attention there. */
export function MobileChatDetail() {
  // Whoever has yet to give a phone number is asked for that first.
  const hasPhone = useNavigationContext((state) => Boolean(state.userInfo?.phone));
  return (
    <>
      <ChatWindow isPhone />
      <PhoneBinding isSheet />
      {hasPhone ? <OrganizationInvitation /> : null}
    </>
  );
}
