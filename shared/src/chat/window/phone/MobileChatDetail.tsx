import { OrganizationInvitation } from '@/shell/frame/OrganizationInvitation';
import { PhoneBinding } from '@/shell/frame/SidebarFrame';
import { useNavigationContext } from '@/navigation/navigation-context';
import { ChatWindow } from '../ChatWindow';

/** The open chat on phones, with the dialogs that need the user's attention. */
export function MobileChatDetail() {
  // Most users without a phone number must enter it first.
  const hasPhone = useNavigationContext((state) => Boolean(state.userInfo?.phone));
  return (
    <>
      <ChatWindow isPhone />
      <PhoneBinding isSheet />
      {hasPhone ? <OrganizationInvitation /> : null}
    </>
  );
}
