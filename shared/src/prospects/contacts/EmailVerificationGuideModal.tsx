import { PendingDialog } from '../pending/PendingDialog';
import type { EmailVerificationGuideModalProps } from '../profile/props';

export const EmailVerificationGuideModal = (props: EmailVerificationGuideModalProps) => (
  <PendingDialog title="邮箱验证说明" {...props} />
);
