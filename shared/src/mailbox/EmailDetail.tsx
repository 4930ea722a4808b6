import { ChevronLeft } from 'lucide-react';
import { useCallback, useMemo } from 'react';
import { IconButton } from '@/design/controls/button';
import { EmptyNotice, LoadFailure, LoadingComponent } from '@/design/controls/loading';
import { withBreaks } from '@/design/controls/text/with-breaks';
import { resolveStoredImageSrc } from '@/design/mail-html/signature/stored-image';
import { WebRichTextViewer } from '@/design/mail-html/viewer';
import { loadedData, optionalData, useReading } from '@/core/reading';
import { formatEmailTimestamp, useTimeText } from '@/platform/time';
import { getEmailMessageDetailNew } from './api';
import { Attachments } from './Attachments';
import { Avatar } from './Avatar';
import { bodyOf } from './body';
import styles from './detail.module.css';
import frame from './mailbox.module.css';
import type { MailNavigator } from './navigator';
import { findEmbeddedPictures, readEmbeddedPictures } from './embedded-pictures';
import { senderOf } from './sender';
import type { EmailAttachment, EmailMessageDetail } from './types';
import { useEmailContext } from './use-mails';

/** The open mail with its sender, text and attachments. */
export function EmailDetail({ navigator }: { navigator?: MailNavigator }) {
  const account = useEmailContext((state) => state.selectedEmailAccount?.id);
  const hasFolder = useEmailContext((state) => state.selectedEmailFolder !== null);
  const id = useEmailContext((state) => state.selectedEmailId);
  const setSelectedEmailId = useEmailContext((state) => state.setSelectedEmailId);
  const isChosen = account !== undefined && hasFolder && id !== null;
  const reading = useReading(
    isChosen ? ['mail', account, id] : null,
    // Cancelled when the user opens another mail.
    (signal) => getEmailMessageDetailNew(id ?? '', signal),
  );
  const { isLoading, failure, retry } = reading;
  const data = loadedData(reading);
  const mail = isChosen ? data : undefined;
  const content = () => {
    if (isLoading) return <LoadingComponent isModal={false} showCard displayText="邮件内容加载中..." />;
    if (mail && isChosen) return <Mail key={id} id={id} mail={mail} />;
    return failure ? (
      <LoadFailure fills text="邮件内容加载失败" onRetry={retry} />
    ) : (
      <EmptyNotice text="无邮件内容" />
    );
  };
  return (
    <article data-select-all className={frame.pane} aria-label="邮件内容">
      <header className={styles.bar}>
        {isChosen ? (
          <IconButton
            Icon={ChevronLeft}
            label="返回邮件列表"
            className={styles.back}
            onClick={() => (navigator ? navigator.back() : setSelectedEmailId(null))}
          />
        ) : null}
        <h1 title={mail?.subject ?? ''}>{mail?.subject}</h1>
      </header>
      {content()}
    </article>
  );
}

const NONE: readonly EmailAttachment[] = [];

interface HtmlBodyProps {
  id: number | string;
  html: string;
  attachments: readonly EmailAttachment[];
}
function HtmlBody({ id, html, attachments }: HtmlBodyProps) {
  const embedded = useMemo(() => findEmbeddedPictures(html, attachments), [html, attachments]);
  const pictures = optionalData(
    useReading(embedded.length ? ['pictures in mail', id] : null, () => readEmbeddedPictures(id, embedded)),
  );
  const resolve = useCallback((src: string) => pictures?.get(src) ?? resolveStoredImageSrc(src), [pictures]);
  return (
    <WebRichTextViewer
      value={html}
      fallbackToPlainText={false}
      emptyText=""
      blocksRemoteImages
      resolveImageSrc={resolve}
    />
  );
}

function Mail({ id, mail }: { id: number | string; mail: EmailMessageDetail }) {
  const { name, address } = senderOf(mail.from);
  const body = bodyOf(mail);
  const time = useTimeText(() => formatEmailTimestamp(mail.internaldate));
  return (
    <div className={styles.mail}>
      <header className={styles.sender}>
        <Avatar name={name} size={44} />
        <div>
          <b>{name}</b>
          <span>{address}</span>
        </div>
        {time ? <time>{time}</time> : null}
      </header>
      <h2 className={styles.subject}>{mail.subject || '(无主题)'}</h2>
      {body && 'html' in body ? (
        <HtmlBody id={id} html={body.html} attachments={mail.attachments ?? NONE} />
      ) : (
        <p className={styles.text} data-empty={!body || undefined}>
          {body ? withBreaks(body.text) : '此邮件没有文字内容'}
        </p>
      )}
      {mail.attachments?.length ? <Attachments mailId={id} attachments={mail.attachments} /> : null}
    </div>
  );
}
