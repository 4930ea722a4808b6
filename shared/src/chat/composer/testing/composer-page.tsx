import { act, fireEvent, render, screen, waitFor } from '@testing-library/react';
import { Profiler, useState } from 'react';
import { useAuthContext } from '@/core/auth';
import { useCreditContext } from '@/credit/store';
import { useNavigationContext } from '@/navigation/navigation-context';
import { emitCrossPlatformEvent } from '@/platform/events';
import { ClientStores } from '@/testing/client-stores';
import { startRouter } from '@/testing/start-router';
import { MessageBubble } from '../../window/bubble/MessageBubble';
import { useWatchFailedMessages } from '../../window/list/use-watch-failed-messages';
import { findComposerInterrupt } from '@/conversation/interrupts';
import { useChatMessages } from '@/conversation/use-chat-messages';
import { ChatInput, type ComposerProps } from '../ChatInput';
import type { ComposerStore, ComposerStores } from '../composer-store';
import { useComposerStore } from '../use-composer-store';
// Lazy parts: loaded here so that loading does not count towards a test's timeout.
import '@/conversation/stream/connection-module';
import '../AttachedItems';
import '../PhoneAttachPanel';

const ROW = { isLast: false, isGenerating: false, isLatestAssistant: false };

interface Page {
  composer: ComposerStore;
  stores: ComposerStores;
  /** Number of renders of message rows so far. */
  rowRenders: () => number;
}

const Messages = ({ chatId }: { chatId: number }) => (
  <ul aria-label="消息">
    {useChatMessages(chatId).map(({ id, message, failed }) => (
      <li key={id} data-failed={failed}>
        {message}
      </li>
    ))}
  </ul>
);
const Rows = ({ chatId }: { chatId: number }) =>
  useChatMessages(chatId).map((message) => <MessageBubble key={message.id} message={message} {...ROW} />);

/** Renders the composer below the messages of the open chat, with the real stores. */
export async function openComposer(
  props: Partial<ComposerProps> = {},
  { withRows = false } = {},
): Promise<Page> {
  // An earlier page has ended.
  emitCrossPlatformEvent('chat:composerEnding');
  startRouter('/chat');
  const page = {} as Page;
  let renderCount = 0;
  page.rowRenders = () => renderCount;
  const ComposerWithQuestion = ({ chatId }: { chatId: number }) => {
    const openQuestion = findComposerInterrupt(useChatMessages(chatId));
    return (
      <ChatInput
        chatId={chatId}
        isPhone={false}
        quickActions="inChat"
        disableWalkit
        {...props}
        composerInterrupt={openQuestion}
      />
    );
  };
  const Screen = () => {
    const composer = useComposerStore();
    useWatchFailedMessages();
    Object.assign(page, { composer, stores: composer });
    const chatId = useNavigationContext((state) => state.selectedConversationId);
    const isReady = useCreditContext((state) => state.creditLoaded);
    const isGuest = useAuthContext((state) => !state.isAuthenticated && !state.loading);
    const [count] = useState(() => () => void (renderCount += 1));
    return isReady || isGuest ? (
      <>
        <Messages chatId={chatId} />
        {withRows ? (
          <Profiler id="rows" onRender={count}>
            <Rows chatId={chatId} />
          </Profiler>
        ) : null}
        <ComposerWithQuestion chatId={chatId} />
      </>
    ) : null;
  };
  render(<Screen />, { wrapper: ClientStores });
  await screen.findByRole('textbox');
  await waitFor(() => {
    const { chatListLoaded, chatListLoading } = page.stores.navigation.getState();
    if (chatListLoading || !(chatListLoaded || !page.stores.auth.getState().isAuthenticated))
      throw new Error('the chat list is not loaded yet');
  });
  return page;
}

export const box = () => screen.getByRole<HTMLTextAreaElement>('textbox', { name: /引用文件$/ });
export const messageTexts = () => [...screen.getByLabelText('消息').children].map((row) => row.textContent);

/** Types a text and sends it with Enter. */
export function submit({ composer }: Page, text: string): void {
  act(() => composer.setText(text));
  fireEvent.keyDown(box(), { key: 'Enter', keyCode: 13 });
}

/** Delays POST requests to a path until the returned function is called. */
export function holdPosts(path: string): () => void {
  let open: (() => void) | undefined;
  const gate = new Promise<void>((resolve) => (open = resolve));
  const real = globalThis.fetch;
  globalThis.fetch = async (input, init) => {
    if (init?.method === 'POST' && new URL(input as string).pathname.endsWith(path)) await gate;
    return real(input, init);
  };
  return () => open?.();
}

/** Opens an existing chat with its messages. */
export async function openChat({ stores }: Page, chatId: number): Promise<void> {
  await act(async () => {
    stores.navigation.getState().handlerSelectConversationById(chatId);
    await stores.chat.getState().getMessages(chatId);
  });
}
