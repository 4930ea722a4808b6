import { useEffect, useMemo, useState, type ReactNode } from 'react';
import type { GalleryEntry } from '@/design/gallery-entry';
import { getLocalImageSource } from '@/platform/local-image';
import { AuthProvider } from '@/core/auth';
import { navigationContext } from '@/navigation/navigation-context';
import { SharingProvider } from '@/team/sharing/store';
import { createStore } from 'zustand';
import { ChatContext } from '@/conversation/chat-context';
import { ChatSession } from '@/conversation/chat-session';
import { createChatStore } from '@/conversation/create-chat-store';
import type { ChatMessage } from '@/conversation/types';
import { ChatViewContext, type ChatView, type MessageRowProps } from '../chat-view';
import { exampleMessages } from './example-messages';
import { MessageBubble } from './MessageBubble';

const chat = createChatStore(new ChatSession());

/** Renders messages that can be selected, rated and deleted. */
function Column({
  messages: initialMessages,
  view: viewFields,
  row,
  selecting = false,
}: {
  messages: ChatMessage[];
  view?: Partial<ChatView>;
  row?: Partial<MessageRowProps>;
  selecting?: boolean;
}) {
  const [messages, setMessages] = useState(initialMessages);
  useEffect(() => setMessages(initialMessages), [initialMessages]);
  const navigation = useMemo(
    () =>
      createStore<Record<string, unknown>>((set) => ({
        chatFavoriteMode: selecting,
        isFavoriteMode: false,
        selectedMessages: selecting ? [1, 11] : [],
        setChatFavoriteMode: (chatFavoriteMode: boolean) => set({ chatFavoriteMode }),
        setSelectedMessages: (change: unknown) =>
          set((state) => ({
            selectedMessages: typeof change === 'function' ? change(state['selectedMessages']) : change,
          })),
      })),
    [selecting],
  );
  const view = useMemo<ChatView>(
    () => ({
      chatId: 101,
      mode: 'normal',
      exportMode: false,
      ownChat: true,
      ownerInitial: '',
      composerInterrupt: null,
      disableWalkit: true,
      showBatchActions: false,
      onSetMessages: setMessages,
      findPartner: (id, type) => {
        const index = initialMessages.findIndex((message) => message.id === id);
        return initialMessages[type === 'USER' ? index + 1 : index - 1] ?? null;
      },
      scrollToNewest: () => {},
      ...viewFields,
    }),
    [initialMessages, viewFields],
  );
  return (
    <AuthProvider>
      <ChatContext.Provider store={chat}>
        <navigationContext.Provider store={navigation as never}>
          <SharingProvider>
            <ChatViewContext value={view}>
              <div style={{ display: 'grid', gap: 24, maxWidth: 920, margin: '0 auto', padding: '8px 0' }}>
                {messages.map((message, index) => (
                  <MessageBubble
                    key={message.id}
                    message={message}
                    isLast={index === messages.length - 1}
                    isGenerating={false}
                    isLatestAssistant={index === messages.length - 1 && message.type === 'SYSTEM'}
                    {...row}
                  />
                ))}
              </div>
            </ChatViewContext>
          </SharingProvider>
        </navigationContext.Provider>
      </ChatContext.Provider>
    </AuthProvider>
  );
}

function Streaming(): ReactNode {
  const [length, setLength] = useState(40);
  const { finished } = exampleMessages;
  useEffect(() => {
    const timer = setInterval(() => setLength((current) => (current > 900 ? 0 : current + 24)), 160);
    return () => clearInterval(timer);
  }, []);
  const messages = useMemo(
    () => [{ ...finished, message: finished.message.slice(0, length) }],
    [finished, length],
  );
  return <Column messages={messages} row={{ isGenerating: true }} />;
}

const messages = exampleMessages;
const picture = new URL(getLocalImageSource('vostrel/vostrel_220_3x.png').uri, window.location.href).href;
const pictures: ChatMessage[] = [
  {
    ...messages.question,
    message: '这款产品适合哪些市场？',
    files: [picture, 'http://lost.example/2.png'].map((key) => ({
      key,
      mime_type: 'image/png',
      origin_file_name: '产品图.png',
    })),
  },
];
const conversation = [messages.question, messages.finished];
const cards = [messages.questionWithFiles, messages.cards];
const exportView = { exportMode: true };
const failing: Partial<ChatView> = {
  renderMessageExtra(message) {
    if (message.id === messages.unreadable.id) throw new Error('unreadable');
    return null;
  },
};
const colleague = { ownChat: false, ownerInitial: '王' };

export default {
  title: '消息',
  wide: true,
  states: {
    一问一答: <Column messages={conversation} />,
    引用与结果: <Column messages={cards} />,
    正在思考: <Column messages={[messages.longQuestion, messages.thinking]} row={{ isGenerating: true }} />,
    正在回答: Streaming,
    提问与确认: <Column messages={[messages.answeredQuestion, messages.openQuestion]} />,
    未能完成: (
      <Column
        messages={[
          messages.cancelled,
          messages.error,
          messages.violation,
          messages.free,
          messages.unreadable,
        ]}
        view={failing}
      />
    ),
    图片: <Column messages={pictures} />,
    发送中与失败: <Column messages={[messages.waiting, messages.failed]} />,
    选择消息: <Column messages={conversation} selecting />,
    同事的对话: <Column messages={[messages.question, messages.free]} view={colleague} />,
    分享图: <Column messages={conversation} view={exportView} />,
  },
} satisfies GalleryEntry;
