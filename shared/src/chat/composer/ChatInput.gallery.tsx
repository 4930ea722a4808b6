import { useEffect, useState } from 'react';
import { AuthProvider } from '@/core/auth';
import { CreditProvider } from '@/credit/store';
import type { GalleryEntry } from '@/design/gallery-entry';
import { NavigationUIProvider } from '@/routing/navigation-ui';
import { NavigationProvider } from '@/navigation/navigation-context';
import type { ComposerInterrupt } from '@/conversation/types';
import type { ComposerAttachment } from '../attachments/attachment';
import { ChatContext } from '@/conversation/chat-context';
import { ChatSession } from '@/conversation/chat-session';
import { createChatStore } from '@/conversation/create-chat-store';
import { ChatInput, type ComposerProps } from './ChatInput';
import { useComposerStore } from './use-composer-store';

const CHAT = 5;
const QUOTE = { type: 'company_basic', display_name: 'Nordwind Leuchten GmbH' } as const;
const LATER = '2999-01-01T00:00:00';

interface Scene extends Partial<ComposerProps> {
  text?: string;
  attachments?: ComposerAttachment[];
  quoteCount?: number;
  isBusy?: boolean;
  isCreating?: boolean;
  hasPolicies?: boolean;
}

const attachment = (displayName: string, more: Partial<ComposerAttachment> = {}): ComposerAttachment => ({
  localUri: displayName,
  uri: '',
  key: displayName,
  file: new Blob(),
  mime_type: 'application/pdf',
  uploadStatus: 'success',
  progress: 0,
  displayName,
  fileSize: 54_321,
  kind: 'file',
  ...more,
});

function Prepared({ text = '', attachments = [], quoteCount = 0, isCreating, hasPolicies, ...props }: Scene) {
  const composer = useComposerStore();
  useEffect(() => {
    composer.setText(text);
    composer.setState({ isCreating: isCreating ?? false });
    composer.attachments.setState({ attachments });
    composer.chat
      .getState()
      .setComposerQuotes(Array.from({ length: quoteCount }, (_, index) => ({ ...QUOTE, id: index + 1 })));
    if (hasPolicies)
      composer.navigation.getState().setSelectedConversation({
        id: CHAT,
        contacts_auto_approve_before: LATER,
        background_check_auto_reject_before: LATER,
      });
  }, [composer, text, attachments, quoteCount, isCreating, hasPolicies]);
  return (
    <ChatInput
      chatId={CHAT}
      isPhone={false}
      composerInterrupt={null}
      quickActions="none"
      disableWalkit
      {...props}
    />
  );
}

/** Renders the composer with its own stores. */
function Stage(scene: Scene) {
  const [chat] = useState(() => {
    const session = new ChatSession();
    if (scene.isBusy) session.states.setSSEState(CHAT, 'answering');
    return createChatStore(session);
  });
  return (
    <AuthProvider>
      <ChatContext.Provider store={chat}>
        <CreditProvider>
          <NavigationUIProvider>
            <NavigationProvider>
              <Prepared {...scene} />
            </NavigationProvider>
          </NavigationUIProvider>
        </CreditProvider>
      </ChatContext.Provider>
    </AuthProvider>
  );
}

const FILES = [
  attachment('报价单-LED 灯具 2026 年第一季度.pdf'),
  attachment('产品目录.docx', { uploadStatus: 'uploading', progress: 46 }),
  attachment('展会照片.png', { uploadStatus: 'failed' }),
];
const LONG = Array.from({ length: 14 }, (_, line) => `${line + 1}. 第 ${line + 1} 家公司的要求`).join('\n');
const QUESTION: ComposerInterrupt = {
  messageId: 2,
  chatId: CHAT,
  interruptIndex: 0,
  payload: {
    approval_scope: 'hunter_contacts_batch',
    approval_id: 'a',
    message: '是否继续获取 5 家公司的关键联系人？',
    allow_remember_today: true,
    options: [
      { label: '获取全部 5 家', value: 0, credit: 75 },
      { label: '暂不获取', value: 1, credit: 0 },
    ],
  },
};

export default {
  title: '聊天输入框',
  wide: true,
  states: {
    空对话: <Stage quickActions="below" />,
    对话中: <Stage quickActions="inChat" text="这家公司的付款记录怎么样？" />,
    附件与引用: <Stage text="请按这份报价单写一封开发信" attachments={FILES} quoteCount={2} />,
    长文本: <Stage text={LONG} />,
    正在回答: <Stage isBusy />,
    正在创建对话: <Stage isCreating text="还有一个问题" />,
    需要确认: <Stage composerInterrupt={QUESTION} />,
    今日已记住: <Stage hasPolicies />,
  },
} satisfies GalleryEntry;
