import { useMemo, useState, type CSSProperties } from 'react';
import { Button } from '@/design/controls/button';
import { classes } from '@/design/controls/style';
import { withBreaks } from '@/design/controls/text/with-breaks';
import { useThemeColorsSafe } from '@/design/theme/use-theme';
import { LIGHT_COLORS } from '@/design/tokens';
import { resolveStoredImageSrc } from '../signature/stored-image';
import { ContainedMail } from './ContainedMail';
import { blockRemoteContent } from './block-remote-content';
import { prepareMail } from './prepare-mail';
import styles from './viewer.module.css';

export interface WebRichTextViewerProps {
  /** The stored mail, HTML or plain text. */
  value?: string | null | undefined;
  /** Has no effect; mails are always sanitized. */
  sanitize?: boolean;
  fallbackToPlainText?: boolean;
  emptyText?: string;
  /** For received mails: remote images are loaded only after the user agrees. */
  blocksRemoteImages?: boolean;
  textColor?: string | undefined;
  /** Pixels. */
  fontSize?: number | undefined;
  resolveImageSrc?: (src: string) => string;
  /** In px; the mail scrolls if it is higher than `maxHeight`. */
  minHeight?: number | undefined;
  maxHeight?: number | undefined;
  debugId?: string | undefined;
}

/** Shows a mail safely: it cannot run code or affect the page around it. */
export function WebRichTextViewer({
  value,
  fallbackToPlainText = true,
  emptyText = '（无正文）',
  blocksRemoteImages = false,
  textColor,
  fontSize,
  resolveImageSrc = resolveStoredImageSrc,
  minHeight,
  maxHeight,
  debugId,
}: WebRichTextViewerProps) {
  const themed = useThemeColorsSafe();
  const mail = useMemo(
    () => prepareMail(value ?? '', resolveImageSrc, fallbackToPlainText),
    [value, resolveImageSrc, fallbackToPlainText],
  );
  // Received mails expect a white background, also in the dark theme.
  const hasWhiteBackground = blocksRemoteImages && mail.kind === 'html';
  const colors = hasWhiteBackground ? LIGHT_COLORS : themed;
  /** The mail for which the user has allowed remote images. */
  const [allowedMail, setAllowedMail] = useState<string | null>();
  const isBlocking = blocksRemoteImages && allowedMail !== value;
  const content = useMemo(
    () =>
      mail.kind !== 'html'
        ? null
        : isBlocking
          ? blockRemoteContent(mail.html)
          : { html: mail.html, blockedCount: 0 },
    [mail, isBlocking],
  );
  const style = {
    '--rt-text': textColor ?? colors.TEXT_1,
    '--rt-link': colors.LINK_1,
    '--rt-border': colors.BORDER_1,
    '--rt-quote': colors.TEXT_2,
    '--rt-code-bg': colors.BG_2,
    '--rt-font-size': fontSize === undefined ? undefined : `${fontSize}px`,
    minHeight,
    maxHeight,
  } as CSSProperties;
  if (content)
    return (
      <>
        {content.blockedCount ? (
          <div className={styles['held']}>
            为保护隐私，没有加载外部图片
            <Button size="small" onClick={() => setAllowedMail(value)}>
              显示图片
            </Button>
          </div>
        ) : null}
        <ContainedMail
          html={content.html}
          hasWhiteBackground={hasWhiteBackground}
          className={classes(
            'rich-text-viewer',
            styles['box'],
            styles['html'],
            hasWhiteBackground && styles['paper'],
          )}
          style={style}
          data-debug-id={debugId}
        />
      </>
    );
  return mail.kind === 'text' ? (
    <div className={classes('rich-text-plain', styles['box'], styles['plain'])} style={style}>
      {withBreaks(mail.text)}
    </div>
  ) : (
    <div className={classes('rich-text-empty', styles['box'], styles['empty'])} style={style}>
      {emptyText}
    </div>
  );
}
