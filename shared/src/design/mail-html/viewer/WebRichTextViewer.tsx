import { useMemo, type CSSProperties } from 'react';
import { classes } from '@/design/controls/style';
import { useThemeColorsSafe } from '@/design/theme/theme-context';
import { resolveStoredImageSrc } from '../signature/stored-image';
import { ContainedMail } from './ContainedMail';
import { prepareMail } from './prepare-mail';
import styles from './viewer.module.css';

export interface WebRichTextViewerProps {
  /** The stored mail: HTML or text. */
  value?: string | null | undefined;
  /** Accepted from older callers; a mail is always sanitized. */
  sanitize?: boolean;
  fallbackToPlainText?: boolean;
  emptyText?: string;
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
  textColor,
  fontSize,
  resolveImageSrc = resolveStoredImageSrc,
  minHeight,
  maxHeight,
  debugId,
}: WebRichTextViewerProps) {
  const colors = useThemeColorsSafe();
  const mail = useMemo(
    () => prepareMail(value ?? '', resolveImageSrc, fallbackToPlainText),
    [value, resolveImageSrc, fallbackToPlainText],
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
  if (mail.kind === 'html')
    return (
      <ContainedMail
        html={mail.html}
        className={classes('rich-text-viewer', styles['box'], styles['html'])}
        style={style}
        data-debug-id={debugId}
      />
    );
  return mail.kind === 'text' ? (
    <div className={classes('rich-text-plain', styles['box'], styles['plain'])} style={style}>
      {mail.text}
    </div>
  ) : (
    <div className={classes('rich-text-empty', styles['box'], styles['empty'])} style={style}>
      {emptyText}
    </div>
  );
}
