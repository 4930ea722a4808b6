import type { ReactNode } from 'react';
import { Button } from '@/design/controls/button';
import { emitCrossPlatformEvent } from '@/platform/events';
import { getLocalImageSource } from '@/platform/local-image';
import { formatDesktopRelativeTimestamp } from '@/platform/time';
import { navigation } from '@/routing/navigation';
import { NAVIGATION_ROUTES as ROUTES } from '@/routing/paths';
import { getFileIcon } from '@/navigation/file-icon';
import { navigationContext, useNavigationContext } from '@/navigation/navigation-context';
import { PHONE_CHAT, PHONE_FILE } from '@/navigation/slices/phone-state';
import type { UserFile } from '@/navigation/types';
import { CompanyBasicActionCard } from '../../cards/results/company';
import { ChatCardActionCard } from '../../cards/results/prospect-list';
import { ATTACHMENT_BUCKET } from '../../attachments/attachment';
import { saveFileFocus } from '@/routing/file-focus';
import { collectChatCardActions, collectCompanyBasicActions } from '@/conversation/results/actions';
import { getMessageReportStorageKey } from '@/reports/report-key';
import { useChatMessages } from '@/conversation/use-chat-messages';
import styles from './phone.module.css';

/** Results of a conversation: prospect lists, analyses and files. */
export function MobileChatMenu() {
  const navigationStore = navigationContext.useStoreApi();
  const chatId = useNavigationContext((state) => state.selectedConversationId);
  const files = useNavigationContext((state) => state.relatedFiles);
  const isLoading = useNavigationContext((state) => state.fileLoading);
  const hasFileListFailed = useNavigationContext((state) => state.fileListFailed);
  const refreshFiles = useNavigationContext((state) => state.refreshFiles);
  const messages = useChatMessages(chatId);

  const openFile = (file: UserFile) => {
    const { setMobileNavState, onFileSelect } = navigationStore.getState();
    const reportKey = file.key?.trim();
    const name = file.meta?.file_name;
    const source = messages.find((message) => getMessageReportStorageKey(message)?.trim() === reportKey);
    // Reports are markdown files, but the user can upload such files as well.
    const isUpload = reportKey?.startsWith(`${ATTACHMENT_BUCKET}/`);
    if (!reportKey || isUpload || !(source || /\.md$/i.test(name ?? reportKey))) {
      onFileSelect(file);
      saveFileFocus({ fileId: file.id, ...(name ? { name } : {}) });
      navigation.navigate(ROUTES.FILE);
      setMobileNavState(PHONE_FILE);
      return;
    }
    setMobileNavState(PHONE_CHAT);
    emitCrossPlatformEvent('chat:reportPreviewOpen', {
      chatId,
      reportKey,
      ...(source ? { mid: String(source.id) } : {}),
      ...(name ? { reportName: name } : {}),
    });
  };
  return (
    <div className={styles.menu}>
      <Section title="潜客列表" emptyText="暂无潜客列表">
        {collectChatCardActions(messages).map(({ card }) => (
          <ChatCardActionCard
            key={card.id}
            card={card}
            onPress={() => {
              navigationStore.getState().setMobileNavState(PHONE_CHAT);
              emitCrossPlatformEvent('chat:chatCardSidebarOpen', {
                chatId,
                chatCardId: card.id,
                chatCardName: card.title ?? '',
              });
            }}
          />
        ))}
      </Section>
      <Section title="AI分析" emptyText="暂无 AI 分析">
        {collectCompanyBasicActions(messages).map(({ companyBasic }) => (
          <CompanyBasicActionCard
            key={companyBasic.id}
            companyBasic={companyBasic}
            onPress={() => {
              const { id: companyId, display_name, title = '' } = companyBasic;
              navigationStore.getState().setMobileNavState(PHONE_CHAT);
              emitCrossPlatformEvent('chat:companyBasicDetailOpen', {
                chatId,
                companyId,
                title: display_name || title,
                analysis: true,
              });
            }}
          />
        ))}
      </Section>
      <Section
        title="文件"
        emptyText={
          isLoading ? (
            '加载中...'
          ) : hasFileListFailed ? (
            <>
              文件加载失败
              <Button tone="quiet" size="small" onClick={() => void refreshFiles()}>
                重试
              </Button>
            </>
          ) : (
            '暂未生成文件'
          )
        }
      >
        {files.map((file) => (
          <FileEntry key={file.id} file={file} onPress={() => openFile(file)} />
        ))}
      </Section>
    </div>
  );
}

function Section({
  title,
  emptyText,
  children,
}: {
  title: string;
  emptyText: ReactNode;
  children: ReactNode[];
}) {
  return (
    <section>
      <h2>{title}</h2>
      {children.length ? children : <p className={styles.none}>{emptyText}</p>}
    </section>
  );
}

function FileEntry({ file, onPress }: { file: UserFile; onPress(): void }) {
  const name = file.meta?.file_name;
  const kind = file.meta?.['type'] === 'tendata' ? 'TEN' : name?.split('.').at(-1) || 'FILE';
  return (
    <button type="button" className={styles.file} onClick={onPress}>
      <img src={getLocalImageSource(getFileIcon(kind)).uri} width={24} height={24} alt="" />
      <span>
        <strong>{name || `文件 ${file.id}`}</strong>
        {file.created_at ? <small>{formatDesktopRelativeTimestamp(file.created_at)}</small> : null}
      </span>
    </button>
  );
}
