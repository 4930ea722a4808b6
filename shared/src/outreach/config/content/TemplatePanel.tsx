import { GeneralTextInput } from '@/design/controls/field';
import { RichTextEditor } from '@/design/mail-html';
import type { OutreachEmailStep } from '../../model/email-step';
import { formatEmailSourceTemplate, parseEmailSourceTemplate } from '../../model/source-template';
import styles from './content.module.css';

const TEMPLATE_SUBJECT_PLACEHOLDER = "Prism balls for {company_name}'s EU catalog";
const TEMPLATE_BODY_PLACEHOLDER = `Dear {name},

We supply prism balls for catalogs like {company_name}'s EU range.
I can send a short spec sheet if that would help.

Would a quick reply this week work?

Best regards`;

export interface MailFieldsProps {
  step: OutreachEmailStep;
  readOnly: boolean;
  onChange: (change: Partial<OutreachEmailStep>) => void;
}

/**
 * Edits a mail template, which the assistant adapts to each customer. Needs a `key` for each mail, since the editor's undo
 * history belongs to one mail.
 */
export function TemplatePanel(props: MailFieldsProps & { hasError: boolean }) {
  const { step, hasError, readOnly, onChange } = props;
  const { subject, body } = parseEmailSourceTemplate(step.source_template);
  const write = (parts: { subject?: string; body?: string }) => {
    const written = { subject, body, ...parts };
    onChange({ source_template: formatEmailSourceTemplate(written.subject, written.body) });
  };
  return (
    <div className={styles.template}>
      <h4>邮件模板</h4>
      <GeneralTextInput
        value={subject}
        placeholder={TEMPLATE_SUBJECT_PLACEHOLDER}
        accessibilityLabel="邮件主题"
        hasError={hasError}
        readOnly={readOnly}
        onChangeText={(text) => write({ subject: text })}
      />
      <RichTextEditor
        frameless
        minHeight={220}
        value={body}
        placeholder={TEMPLATE_BODY_PLACEHOLDER}
        editorLabel="邮件正文"
        readOnly={readOnly}
        onChange={(html) => write({ body: html })}
      />
    </div>
  );
}
