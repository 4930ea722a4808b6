import { useMemo, useState, type CSSProperties } from 'react';
import { Button } from '@/design/controls/button';
import { classes } from '@/design/controls/style';
import { withBreaks } from '@/design/controls/text/with-breaks';
import { useThemeColorsSafe } from '@/design/theme/theme-context';
import { LIGHT_COLORS } from '@/design/tokens';
import { resolveStoredImageSrc } from '../signature/stored-image';
import { ContainedMail } from './ContainedMail';
import { holdForeign } from './hold-foreign';
import { prepareMail } from './prepare-mail';
import styles from './viewer.module.css';

export interface WebRichTextViewerProps {
  /** The stored mail: HTML or text. */
  value?: string | null | undefined;
  /** Accepted from older callers; a mail is always sanitized. */
  sanitize?: boolean;
  fallbackToPlainText?: boolean;
  emptyText?: string;
  /** For mails of strangers: pictures from elsewhere wait until the reader wants them. */
  holdsForeignPictures?: boolean;
  textColor?: string | undefined;
  /** Pixels. */
  fontSize?: number | undefined;
  resolveImageSrc?: (src: string) => string;
  /** Pixels; past the maximum the mail scrolls in its box. */
  minHeight?: number | undefined;
  maxHeight?: number | undefined;
  debugId?: string | undefined;
}

/** Shows a mail of whatever origin. Nothing in it runs, and it cannot leave its box. */
export function WebRichTextViewer({
  value,
  fallbackToPlainText = true,
  emptyText = '（无正文）',
  holdsForeignPictures = false,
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
  // Strangers write dark on white, whatever the reader's palette.
  const isOnPaper = holdsForeignPictures && mail.kind === 'html';
  const colors = isOnPaper ? LIGHT_COLORS : themed;
  /** The mail whose pictures the reader has asked for. */
  const [wanted, setWanted] = useState<string | null>();
  const isHolding = holdsForeignPictures && wanted !== value;
  const shown = useMemo(
    () => (mail.kind !== 'html' ? null : isHolding ? holdForeign(mail.html) : { html: mail.html, held: 0 }),
    [mail, isHolding],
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
  if (shown)
    return (
      <>
        {shown.held ? (
          <div className={styles['held']}>
            为保护隐私，没有加载外部图片
            <Button size="small" onClick={() => setWanted(value)}>
              显示图片
            </Button>
          </div>
        ) : null}
        <ContainedMail
          html={shown.html}
          isOnPaper={isOnPaper}
          className={classes('rich-text-viewer', styles['box'], styles['html'], isOnPaper && styles['paper'])}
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
