import { useEffect, useState, type ReactNode } from 'react';
import { useAuthStore } from '@/core/auth';
import { ChatContext } from './chat-context';
import { ChatSession } from './chat-session';
import { connectChatSession } from './connect-chat-session';
import { createChatStore } from './create-chat-store';

export { useChatContext } from './chat-context';

/** Provides the chats for the lifetime of the page, also for guests. */
export function ChatProvider({ children }: { children?: ReactNode }) {
  const auth = useAuthStore();
  const [{ session, store }] = useState(() => {
    const created = new ChatSession();
    return { session: created, store: createChatStore(created) };
  });
  useEffect(() => connectChatSession(session, store, auth), [session, store, auth]);
  return <ChatContext.Provider store={store}>{children}</ChatContext.Provider>;
}
