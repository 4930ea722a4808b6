import { MessageSquare, X } from 'lucide-react';
import { useId } from 'react';
import { Button, IconButton } from '@/design/controls/button';
import { EmptyNotice, LoadingComponent } from '@/design/controls/loading';
import { OverlayPortal, useBackdropPress, useDialog } from '@/design/overlay';
import { FileReportReader } from './FileReportReader';
import styles from './fullscreen.module.css';

interface ReportFullscreenModalProps {
  visible: boolean;
  title: string;
  /** Markdown. */
  content: string;
  contentKey: string;
  loading?: boolean;
  error?: string;
  onClose: () => void;
  /** Opens the chat that wrote the report. */
  onBackToConversation?: (() => void) | undefined;
}

/** Shows a report in a dialog over the whole window. */
export const ReportFullscreenModal = ({ visible, ...report }: ReportFullscreenModalProps) =>
  visible ? (
    <OverlayPortal layer="modal" fades>
      <Report {...report} />
    </OverlayPortal>
  ) : null;

function Report(props: Omit<ReportFullscreenModalProps, 'visible'>) {
  const { title, content, contentKey, loading = false, error = '', onClose, onBackToConversation } = props;
  const titleId = useId();
  const dialog = useDialog({ titleId, onDismiss: onClose });
  const pressBackdrop = useBackdropPress(true, 0, onClose);
  return (
    <div className={styles.layer}>
      {/* oxlint-disable-next-line jsx-a11y/no-static-element-interactions, jsx-a11y/click-events-have-key-events */}
      <div className={styles.backdrop} data-testid="modal-backdrop" onClick={pressBackdrop} />
      <div {...dialog} className={styles.panel}>
        <header className={styles.header}>
          <h1 id={titleId}>{title || '报告'}</h1>
          {onBackToConversation ? (
            <Button tone="quiet" size="small" Icon={MessageSquare} onClick={onBackToConversation}>
              返回原对话
            </Button>
          ) : null}
          <IconButton Icon={X} label="关闭全屏报告" onClick={onClose} />
        </header>
        {error ? <p className={styles.error}>{error}</p> : null}
        <div className={styles.body}>
          {content ? (
            <FileReportReader content={content} contentKey={contentKey} label={title || '报告'} />
          ) : loading ? (
            <LoadingComponent isModal={false} displayText="报告加载中..." />
          ) : (
            <EmptyNotice text="暂无报告内容" />
          )}
        </div>
      </div>
    </div>
  );
}
