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
  /** The mail is being approved or cancelled; further edits would be lost. */
  isLocked?: boolean;
  onChange?: WriteStored;
  /** Omitted for texts without a subject. */
  onChangeSubject?: ((subject: string) => void) | undefined;
  /** Called when a picture upload starts or ends. */
  onUploading?: (isUploading: boolean) => void;
  /** Rendered next to the language switch. */
  actions?: ReactNode;
}

/** Shows a mail or its translation, and lets the user edit the original before it is sent. */
export function OutreachEmailApprovalBody(props: OutreachEmailApprovalBodyProps) {
  const { subject, body, editable = false, isLocked = false, onChange, onChangeSubject, actions } = props;
  // Parsing a long mail is too slow for each keystroke, and its translation can wait.
  const deferredBody = useDeferredValue(body);
  const text = useMemo(() => mailToText(deferredBody), [deferredBody]);
  const bilingual = useOutreachBilingual([subject.trim(), text]);
  const pickImage = usePickMailImage(props.onUploading);
  const { isTranslated } = bilingual;
  const [displayedSubject, displayedText = ''] = bilingual.rows;
  const canEditSubject = editable && !isTranslated && onChangeSubject !== undefined;
  const hasSubject = canEditSubject || subject.trim() !== '';
  const controls = (
    <div className={styles.controls}>
      <OutreachBilingualSegments bilingual={bilingual} />
      {actions}
    </div>
  );
  return (
    <div className={styles.mail} data-no-card-click inert={isLocked}>
      {hasSubject ? (
        <div className={styles.title}>
          {canEditSubject ? (
            <div className={styles.subject}>
              <GeneralTextInput
                value={subject}
                onChangeText={onChangeSubject}
                placeholder="邮件主题"
                accessibilityLabel="邮件主题"
              />
            </div>
          ) : (
            <p className={styles.subject} title={displayedSubject}>
              {displayedSubject}
            </p>
          )}
          {controls}
        </div>
      ) : null}
      {isTranslated ? (
        <div className={`${styles.text} ${styles.translated}`} data-editable={editable || undefined}>
          {withBreaks(displayedText)}
        </div>
      ) : null}
      {editable ? (
        // Stays mounted while the translation is shown, since a picture may be uploading into it.
        <div hidden={isTranslated}>
          <RichTextEditor
            value={body}
            onChange={onChange}
            placeholder="待审批文案"
            minHeight={140}
            editorLabel="邮件正文"
            onPickImage={pickImage}
          />
        </div>
      ) : null}
      {editable || isTranslated ? null : (
        <div className={styles.text}>
          <WebRichTextViewer value={body} fontSize={14} minHeight={260} maxHeight={520} />
        </div>
      )}
      {hasSubject ? null : controls}
    </div>
  );
}
