import { GeneralChipAddInput } from '@/design/controls/chips';
import { serializeRecipients, parsePastedRecipients, parseEmailRecipients } from '../../model/recipients';
import type { ScheduleEmailRecipientsInputProps } from '../props';

const NAME = '收件邮箱';

export function ScheduleEmailRecipientsInput(props: ScheduleEmailRecipientsInputProps) {
  const { value, onChange, disabled = false, hasError = false } = props;
  const recipients = parseEmailRecipients(value);
  return (
    <GeneralChipAddInput
      values={recipients}
      placeholder={NAME}
      ariaLabel={NAME}
      keyboardType="email-address"
      hasError={hasError}
      readOnly={disabled}
      onAdd={(text) =>
        onChange(serializeRecipients([...new Set([...recipients, ...parsePastedRecipients(text)])]))
      }
      onRemove={(address) => onChange(serializeRecipients(recipients.filter((other) => other !== address)))}
    />
  );
}
