import { useDeferredValue, useMemo, type ReactNode } from 'react';
import { GeneralTextInput } from '@/design/controls/field';
import { withBreaks } from '@/design/controls/text/with-breaks';
import { mailToText } from '@/design/mail-html/sanitize';
import { RichTextEditor, WebRichTextViewer, type WriteStored } from '@/design/mail-html';
import { OutreachBilingualSegments } from '../../bilingual/OutreachBilingualSegments';
import { useOutreachBilingual } from '../../bilingual/use-bilingual';
import { usePickMailImage } from './use-pick-mail-image';
import styles from './steps.module.css';

interface OutreachEmailApprovalBodyProps {
  subject: string;
  /** HTML or plain text. */
  body: string;
  editable?: boolean;
  /** The mail is on its way: what is typed now would not go with it. */
  isLocked?: boolean;
  onChange?: WriteStored;
  /** Without it the text has no subject of its own. */
  onChangeSubject?: ((subject: string) => void) | undefined;
  /** Hears of a picture that is on its way into the text. */
  onUploading?: (isUploading: boolean) => void;
  /** Beside the switch between the languages. */
  actions?: ReactNode;
}

/** A mail to read, in both languages, or to change before it goes out. */
export function OutreachEmailApprovalBody(props: OutreachEmailApprovalBodyProps) {
  const { subject, body, editable = false, isLocked = false, onChange, onChangeSubject, actions } = props;
  const title = subject.trim();
  // Reading a long mail takes longer than a letter should, and its translation can wait for that.
  const settled = useDeferredValue(body);
  const text = useMemo(() => mailToText(settled), [settled]);
  const bilingual = useOutreachBilingual([title, text]);
  const pickImage = usePickMailImage(props.onUploading);
  const isTranslated = bilingual.mode === 'target';
  const canEdit = editable && !isTranslated;
  const [shownTitle = title, shownBody = ''] = bilingual.rows;
  const controls = (
    <div className={styles.controls}>
      <OutreachBilingualSegments bilingual={bilingual} compact />
      {actions}
    </div>
  );
  const hasTitle = Boolean(title) || (canEdit && onChangeSubject);
  return (
    <div className={styles.mail} data-keeps-press inert={isLocked}>
      {hasTitle ? (
        <div className={styles.title}>
          {canEdit && onChangeSubject ? (
            <div className={styles.subject}>
              <GeneralTextInput
                value={subject}
                onChangeText={onChangeSubject}
                placeholder="邮件主题"
                accessibilityLabel="邮件主题"
              />
            </div>
          ) : (
            <p className={styles.subject} title={shownTitle || title}>
              {shownTitle || title}
            </p>
          )}
          {controls}
        </div>
      ) : null}
      {isTranslated ? (
        <div className={`${styles.text} ${styles.translated}`} data-editable={editable || undefined}>
          {withBreaks(shownBody)}
        </div>
      ) : null}
      {editable ? (
        // A picture may be on its way into the text while its translation is read.
        <div hidden={isTranslated}>
          <RichTextEditor
            value={body}
            {...(onChange ? { onChange } : {})}
            placeholder="待审批文案"
            minHeight={140}
            editorLabel="邮件正文"
            onPickImage={pickImage}
          />
        </div>
      ) : isTranslated ? null : (
        <div className={styles.text}>
          <WebRichTextViewer value={body} fontSize={14} minHeight={260} maxHeight={520} />
        </div>
      )}
      {hasTitle ? null : controls}
    </div>
  );
}
