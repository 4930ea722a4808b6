import { useScreenFlag } from '@/design/theme';
import { OrganizationInvitation } from '@/shell/frame/OrganizationInvitation';
import { PhoneBinding } from '@/shell/frame/SidebarFrame';
import { useNavigationContext } from '@/navigation/navigation-context';
import { ChatWindow } from '../ChatWindow';

/** The open chat on phones, with the dialogs that need the user's attention. */
export function MobileChatDetail({ isAuthed }: { isAuthed: boolean }) {
  const conversation = useNavigationContext((state) => state.selectedConversation);
  // Users without a phone number must enter that first.
  const hasPhone = useNavigationContext((state) => Boolean(state.userInfo?.phone));
  const isTiny = useScreenFlag((screen) => screen.width < 360);
  return (
    <>
      <ChatWindow
        isSending={false}
        isAuthed={isAuthed}
        selectedConvo={conversation}
        isMobile
        isVerySmallScreen={isTiny}
      />
      <PhoneBinding isSheet />
      {hasPhone ? <OrganizationInvitation /> : null}
    </>
  );
}
