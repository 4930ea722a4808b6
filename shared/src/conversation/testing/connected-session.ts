import { onTestFinished } from 'vitest';
import { createStore } from 'zustand/vanilla';
import type { AuthContextValue, AuthData } from '@/core/auth';
import { connectChatSession } from '../connect-chat-session';
import { createChatStore } from '../create-chat-store';
import type { ChatMessage } from '../types';
import { CHAT, open } from './fake-search';

/** Opens a session with its store and connects it to a signed-in user until the test ends. */
export function begin() {
  const session = open();
  const store = createChatStore(session);
  const auth = createStore(() => ({ authData: null }) as unknown as AuthContextValue);
  const signIn = (userId: string) =>
    auth.setState({ authData: { accessToken: `token of ${userId}`, userId } as AuthData });
  signIn('u1');
  const connect = () => connectChatSession(session, store, auth);
  const leave = connect();
  onTestFinished(leave);
  return { session, store, signIn, connect, leave, chat: store.getState() };
}

export const userMessages = (count: number): ChatMessage[] =>
  Array.from({ length: count }, (_, index) => ({
    id: index + 1,
    chat_id: CHAT,
    type: 'USER',
    message: `第${index + 1}条`,
  }));

/** The keys of the chats that are stored on the device. */
export const storedCopies = () => Object.keys(localStorage).filter((key) => key.includes('chat_messages_'));
