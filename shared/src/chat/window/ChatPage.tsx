import { useAuthContext } from '@/core/auth';
import { useIsPhone } from '@/design/theme';
import { lazyPart } from '@/platform/lazy-part';
import { readChatIdFromWindow } from '@/routing/chat-link';
import { useNavigationContext } from '@/navigation/navigation-context';
import { ChatOnboardingWalkitShell } from '../landing/tour/ChatOnboardingWalkitShell';
import { ChatWindow } from './ChatWindow';
import { FailedMessages, LoadingMessages } from './WindowNotice';

const PhoneChats = lazyPart(async () => (await import('./phone/PhoneChats')).PhoneChats);

/** Returns the state of the chat in the address until it opens; null if there is none, and for guests. */
function useRequestedChatState(): 'loading' | 'failed' | null {
  const isGuest = useAuthContext((state) => !state.loading && !state.isAuthenticated);
  const isChatOpen = useNavigationContext((state) => state.selectedConversationId > 0);
  // The list tells whether the chat exists.
  const isListLoaded = useNavigationContext((state) => state.chatListLoaded);
  const hasListFailed = useNavigationContext((state) => state.chatListFailed && !state.chatListLoading);
  if (isGuest || isChatOpen || isListLoaded || !readChatIdFromWindow()) return null;
  return hasListFailed ? 'failed' : 'loading';
}

/** Page of the selected conversation. */
export default function ChatPage() {
  const isPhone = useIsPhone();
  const refresh = useNavigationContext((state) => state.refreshConversations);
  const requestedChat = useRequestedChatState();
  if (requestedChat === 'loading') return <LoadingMessages />;
  if (requestedChat === 'failed') return <FailedMessages onRetry={() => void refresh()} />;
  if (isPhone) return <PhoneChats />;
  return (
    <ChatOnboardingWalkitShell>
      <ChatWindow isPhone={false} showKbSetupBanner showBatchActions />
    </ChatOnboardingWalkitShell>
  );
}
