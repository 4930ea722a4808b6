import { PendingPart } from '../../pending/PendingPart';
import type { ScheduleEmailRecipientsInputProps } from '../props';

export const ScheduleEmailRecipientsInput = (_: ScheduleEmailRecipientsInputProps) => (
  <PendingPart title="收件人" />
);
