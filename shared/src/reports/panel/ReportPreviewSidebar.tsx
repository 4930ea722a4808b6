import { FileText, Maximize2, MessageSquare, X } from 'lucide-react';
import { Activity, useEffect, useEffectEvent, useState } from 'react';
import type { ExportFormat } from '@/conversation/library/export-markdown';
import { sameId } from '@/conversation/messages/chat-id';
import type { ChatId, ChatMessage, MessageId } from '@/conversation/types';
import { useStreamState } from '@/conversation/use-chat-messages';
import { toUserMessage } from '@/core/errors';
import { loadedData, useReading } from '@/core/reading';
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
  /** The answer with the report. With `chatId` and `messageId` the panel subscribes to its updates. */
  message?: ChatMessage | null | undefined;
  chatId?: ChatId | null | undefined;
  messageId?: MessageId | null | undefined;
  /** Storage key of the report; overrides the message's own. */
  explicitReportKey?: string | undefined;
  /** Replaces the request to the service; throws on failure. */
  loadReportMarkdown?: ((key: string) => Promise<string>) | undefined;
  /** Called with each loaded text, so that the caller can cache it in the message. */
  onCacheReportMarkdown?: ((markdown: string) => void) | undefined;
  /** Phones show a close button in the panel. */
  onClose?: (() => void) | undefined;
  mode?: 'normal' | 'sharing';
  /** The panel is inside a sheet that has its own edges. */
  hideResizeHandle?: boolean;
  /** The chat that wrote the report, if it is not the open one. */
  sourceChatId?: ChatId | null | undefined;
  /** Called with the report's own title once the report is complete. */
  onReportTitleChange?: ((title: string) => void) | undefined;
  /** The message itself has not arrived yet. */
  isAwaited?: boolean;
}

/** Side panel with one report, updated live while the assistant writes it. */
export function ReportPreviewSidebar(props: ReportPreviewSidebarProps) {
  const { chatId, mode = 'normal', sourceChatId, loadReportMarkdown, isAwaited = false, onClose } = props;
  const live = useLiveChatMessage(chatId, props.messageId, props.message);
  const { message } = live;
  const reportKey = getMessageReportStorageKey(message, props.explicitReportKey);
  const fileKey = normalizeReportFileKey(reportKey);
  // `report_generating` stays true in a message whose answer was interrupted, so the stream state decides,
  // and only if it belongs to this message.
  const isAnswering = useStreamState(
    chatId ?? -1,
    (state) => isBusyState(state) && (state.currentMid === null || sameId(state.currentMid, message?.id)),
  );
  /** The answer is running and may still produce its report. */
  const isRunning = isAnswering && !reportKey && message?.type !== 'CANCELLED';
  /** The report itself is being written. */
  const isWriting = isRunning && message?.report_generating === true;

  const needsLoading = fileKey !== '' && !message?.report_markdown;
  const reading = useReading(
    needsLoading ? ['report', loadReportMarkdown ? 'custom loader' : mode, fileKey] : null,
    async () =>
      loadReportMarkdown
        ? { data: await loadReportMarkdown(fileKey), status: 200 }
        : readReport(fileKey, mode),
    { forGuests: mode === 'sharing' },
  );
  const { failure, isLoading, retry } = reading;
  const data = loadedData(reading);
  const cacheMarkdown = useEffectEvent((markdown: string) => props.onCacheReportMarkdown?.(markdown));
  useEffect(() => {
    if (data) cacheMarkdown(data);
  }, [data]);

  const text = message?.report_markdown || data || message?.report_preview_markdown || '';
  const title = getReportPreviewTitleFromMarkdown(text, '');
  const notifyTitle = useEffectEvent((reportTitle: string) => props.onReportTitleChange?.(reportTitle));
  useEffect(() => {
    if (title && !isWriting) notifyTitle(title);
  }, [title, isWriting]);

  const [isFull, setFull] = useState(false);
  /** Identifies the report, also before it has a file. */
  const contentKey = fileKey || reportKey || String(message?.id ?? 'report');
  const error = failure ? toUserMessage(failure, { fallback: '下载报告失败' }).message : '';
  const hasSourceChat = Number(sourceChatId) > 0;
  const goBack = () => {
    setFull(false);
    emitCrossPlatformEvent('chat:openConversation', { chatId: Number(sourceChatId) });
  };
  return (
    <div className={styles.panel} data-in-sheet={props.hideResizeHandle || undefined}>
      <Header
        title={title}
        text={isWriting ? '' : text}
        // `text` may be only the preview: the export then loads the report first.
        fullText={needsLoading && !data ? retry : text}
        state={isWriting ? '报告生成中...' : isLoading && text ? '报告加载中...' : ''}
        onBack={hasSourceChat ? goBack : undefined}
        onFull={() => {
          if (mode !== 'sharing') setFull(true);
          else if (fileKey) void openStoredFile(fileKey, 'sharing');
        }}
        onClose={onClose}
      />
      {error && text ? <LoadFailure text={error} onRetry={retry} /> : null}
      <div className={styles.body}>
        {text ? (
          // Hidden, not unmounted, so that the panel continues at the position reached in full screen.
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
        ) : (
          <MissingText
            isComing={isRunning || isLoading || isAwaited || live.isLoading}
            error={error || (live.failure ? '报告加载失败' : '')}
            onRetry={error ? retry : live.retry}
          />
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
        onBackToConversation={hasSourceChat ? goBack : undefined}
      />
    </div>
  );
}

interface MissingTextProps {
  isComing: boolean;
  error: string;
  onRetry: () => unknown;
}
function MissingText({ isComing, error, onRetry }: MissingTextProps) {
  if (isComing)
    return (
      <div className={styles.waiting} role="status">
        <Spinner />
        报告生成中...
      </div>
    );
  return error ? <LoadFailure fills text={error} onRetry={onRetry} /> : <EmptyNotice text="暂无报告内容" />;
}

interface HeaderProps {
  title: string;
  /** The text known so far; empty while the report is being written. */
  text: string;
  /** The complete report, or a function that loads it. */
  fullText: string | (() => Promise<string | undefined>);
  state: string;
  onBack: (() => void) | undefined;
  onFull: () => void;
  onClose: (() => void) | undefined;
}

function Header({ title, text, fullText, state, onBack, onFull, onClose }: HeaderProps) {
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
      onClick={() => void exportAs(format, fullText, title || '报告预览')}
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
