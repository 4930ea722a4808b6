import { FileText, Maximize2, MessageSquare, X } from 'lucide-react';
import { Activity, useEffect, useEffectEvent, useState } from 'react';
import type { ExportFormat } from '@/conversation/library/export-markdown';
import { sameId } from '@/conversation/messages/chat-id';
import type { ChatId, ChatMessage, MessageId } from '@/conversation/types';
import { useStreamState } from '@/conversation/use-chat-messages';
import { toUserMessage } from '@/core/errors';
import { useReading } from '@/core/reading';
import { Button, IconButton } from '@/design/controls/button';
import { EmptyNotice, LoadFailure, Spinner } from '@/design/controls/loading';
import { openStoredFile } from '@/design/markdown/open-stored-file';
import { useScreenFlag } from '@/design/theme';
import { emitCrossPlatformEvent } from '@/platform/events';
import { isBusyState } from '@/conversation/stream-state';
import { FileReportReader } from '../reader/FileReportReader';
import { ReportFullscreenModal } from '../reader/ReportFullscreenModal';
import { getMessageReportStorageKey, normalizeReportFileKey } from '../report-key';
import { getReportPreviewTitleFromMarkdown } from '../report-title';
import { useMarkdownExport } from '../use-markdown-export';
import styles from './panel.module.css';
import { readReport } from './read-report';
import { useLiveChatMessage } from './use-live-chat-message';

interface ReportPreviewSidebarProps {
  /** The answer that brought the report; with `chatId` and `messageId` the panel follows it by itself. */
  message?: ChatMessage | null | undefined;
  chatId?: ChatId | null | undefined;
  messageId?: MessageId | null | undefined;
  /** Where the report is stored; counts for more than what the message says. */
  explicitReportKey?: string | undefined;
  /** Reads the text in place of the service; throws when it cannot. */
  loadReportMarkdown?: ((key: string) => Promise<string>) | undefined;
  /** Given every text that was loaded, so that its message can keep it. */
  onCacheReportMarkdown?: ((markdown: string) => void) | undefined;
  /** Phones close the panel by its own cross. */
  onClose?: (() => void) | undefined;
  mode?: 'normal' | 'sharing';
  /** It stands in a sheet that has edges of its own. */
  hideResizeHandle?: boolean;
  /** The chat that wrote the report, where it is another than the one on show. */
  sourceChatId?: ChatId | null | undefined;
  /** What the report calls itself, once it is complete. */
  onReportTitleChange?: ((title: string) => void) | undefined;
  /** The message itself is still on its way. */
  isAwaited?: boolean;
}

/** One report beside other things, also while it is being written. */
export function ReportPreviewSidebar(props: ReportPreviewSidebarProps) {
  const { chatId, mode = 'normal', sourceChatId, loadReportMarkdown, isAwaited = false, onClose } = props;
  const live = useLiveChatMessage(chatId, props.messageId, props.message);
  const { message } = live;
  const reportKey = getMessageReportStorageKey(message, props.explicitReportKey);
  const fileKey = normalizeReportFileKey(reportKey);
  // A message whose answer broke off says for ever that it is being written, also while the chat answers something else.
  const isAnswering = useStreamState(
    chatId ?? -1,
    (state) => isBusyState(state) && (state.currentMid === null || sameId(state.currentMid, message?.id)),
  );
  const isRunning = isAnswering && !reportKey && message?.type !== 'CANCELLED';
  const isWriting = isRunning && message?.report_generating === true;

  const isStored = fileKey !== '' && !message?.report_markdown;
  const { data, failure, isLoading, retry } = useReading(
    isStored ? ['report', loadReportMarkdown ? 'given' : mode, fileKey] : null,
    async () =>
      loadReportMarkdown
        ? { data: await loadReportMarkdown(fileKey), status: 200 }
        : readReport(fileKey, mode),
    { forGuests: mode === 'sharing' },
  );
  const keep = useEffectEvent((markdown: string) => props.onCacheReportMarkdown?.(markdown));
  useEffect(() => {
    if (data) keep(data);
  }, [data]);

  const text = message?.report_markdown || data || message?.report_preview_markdown || '';
  const title = getReportPreviewTitleFromMarkdown(text, '');
  const tellTitle = useEffectEvent((known: string) => props.onReportTitleChange?.(known));
  useEffect(() => {
    if (title && !isWriting) tellTitle(title);
  }, [title, isWriting]);

  const [isFull, setFull] = useState(false);
  const contentKey = fileKey || reportKey || String(message?.id ?? 'report');
  const error = failure ? toUserMessage(failure, { fallback: '下载报告失败' }).message : '';
  const leadsBack = Number(sourceChatId) > 0;
  const goBack = () => {
    setFull(false);
    emitCrossPlatformEvent('chat:openConversation', { chatId: Number(sourceChatId) });
  };
  return (
    <div className={styles.panel} data-in-sheet={props.hideResizeHandle || undefined}>
      <Header
        title={title}
        text={isWriting ? '' : text}
        // The preview is not the report.
        whole={isStored && !data ? retry : text}
        state={isWriting ? '报告生成中...' : isLoading && text ? '报告加载中...' : ''}
        onBack={leadsBack ? goBack : undefined}
        onFull={() => {
          if (mode !== 'sharing') setFull(true);
          else if (fileKey) void openStoredFile(fileKey, 'sharing');
        }}
        onClose={onClose}
      />
      {error && text ? <LoadFailure text={error} onRetry={retry} /> : null}
      <div className={styles.body}>
        {text ? (
          // Whoever comes back from the full screen goes on where they have read there.
          <Activity mode={isFull ? 'hidden' : 'visible'}>
            <FileReportReader
              content={text}
              contentKey={contentKey}
              label={title || '报告'}
              variant="sidebar"
              mode={mode}
              isWriting={isWriting}
            />
          </Activity>
        ) : isRunning || isLoading || isAwaited || live.isLoading ? (
          <div className={styles.waiting} role="status">
            <Spinner />
            报告生成中...
          </div>
        ) : error ? (
          <LoadFailure fills text={error} onRetry={retry} />
        ) : (
          <EmptyNotice text="暂无报告内容" />
        )}
      </div>
      <ReportFullscreenModal
        visible={isFull}
        title={title}
        content={text}
        contentKey={contentKey}
        loading={isLoading}
        error={error}
        onClose={() => setFull(false)}
        onBackToConversation={leadsBack ? goBack : undefined}
      />
    </div>
  );
}

interface HeaderProps {
  title: string;
  /** What is known of the report; empty while it is being written. */
  text: string;
  /** The complete report, or what reads it. */
  whole: string | (() => Promise<string | undefined>);
  state: string;
  onBack: (() => void) | undefined;
  onFull: () => void;
  onClose: (() => void) | undefined;
}

function Header({ title, text, whole, state, onBack, onFull, onClose }: HeaderProps) {
  const isNarrowPage = useScreenFlag((screen) => screen.isMobileWeb);
  const { running, exportAs } = useMarkdownExport();
  const exportButton = (format: ExportFormat, label: string) => (
    <Button
      tone="quiet"
      size="small"
      Icon={FileText}
      className={styles.action}
      aria-label={label}
      disabled={running !== null}
      onClick={() => void exportAs(format, whole, title || '报告预览')}
    >
      {running === format ? '导出中…' : label}
    </Button>
  );
  return (
    <header className={styles.header}>
      {isNarrowPage ? <h2>{title || '报告预览'}</h2> : null}
      {onBack ? (
        <Button tone="quiet" size="small" Icon={MessageSquare} className={styles.action} onClick={onBack}>
          返回原对话
        </Button>
      ) : null}
      <span className={styles.state} role="status">
        {state ? <Spinner size={14} /> : null}
        {state}
      </span>
      {text ? (
        <>
          {exportButton('pdf', '导出为 PDF')}
          {exportButton('docx', '导出为 Word')}
          <Button tone="quiet" size="small" Icon={Maximize2} className={styles.action} onClick={onFull}>
            全屏
          </Button>
        </>
      ) : null}
      {isNarrowPage && onClose ? <IconButton Icon={X} label="关闭报告" onClick={onClose} /> : null}
    </header>
  );
}
