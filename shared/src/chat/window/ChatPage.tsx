import { useAuthContext } from '@/core/auth';
import { useIsPhone } from '@/design/theme';
import { lazyPart } from '@/platform/lazy-part';
import { readChatIdFromWindow } from '@/routing/chat-link';
import { useNavigationContext } from '@/navigation/navigation-context';
import { ChatOnboardingWalkitShell } from '../landing/tour/ChatOnboardingWalkitShell';
import { ChatWindow } from './ChatWindow';
import { FailedMessages, LoadingMessages } from './WindowNotice';

const PhoneChats = lazyPart(async () => (await import('./phone/PhoneChats')).PhoneChats);

/** Returns whether the chat in the address must wait for the chat list, which tells whether it exists. */
function useRequestedChatState(): 'loading' | 'failed' | null {
  const isReadingSession = useAuthContext((state) => state.loading);
  const isSignedIn = useAuthContext((state) => state.isAuthenticated);
  const isNew = useNavigationContext((state) => !(state.selectedConversationId > 0));
  const isListed = useNavigationContext((state) => state.chatListLoaded);
  const hasFailed = useNavigationContext((state) => state.chatListFailed && !state.chatListLoading);
  if (!isNew || isListed || !(isReadingSession || isSignedIn) || !readChatIdFromWindow()) return null;
  return hasFailed ? 'failed' : 'loading';
}

/** Page of the selected conversation. */
export default function ChatPage() {
  const isAuthed = useAuthContext((state) => state.isAuthenticated);
  const isPhone = useIsPhone();
  const conversation = useNavigationContext((state) => state.selectedConversation);
  const refresh = useNavigationContext((state) => state.refreshConversations);
  const requestedChat = useRequestedChatState();
  if (requestedChat === 'loading') return <LoadingMessages />;
  if (requestedChat === 'failed') return <FailedMessages onRetry={() => void refresh()} />;
  if (isPhone) return <PhoneChats isAuthed={isAuthed} />;
  return (
    <ChatOnboardingWalkitShell>
      <ChatWindow
        isSending={false}
        isAuthed={isAuthed}
        selectedConvo={conversation}
        isMobile={false}
        isVerySmallScreen={false}
        showKbSetupBanner
        showBatchActions
      />
    </ChatOnboardingWalkitShell>
  );
}
