import { GeneralModal } from '@/design/controls/modal';
import { EMAIL_VERIFICATION_GUIDE_ITEMS, EMAIL_VERIFICATION_TIMELINESS_HINT } from './email-status';
import styles from './status.module.css';
import { StatusMark } from './StatusMark';

/** Explains the results of email verification. */
export const EmailVerificationGuideModal = ({ onClose }: { onClose: () => void }) => (
  <GeneralModal
    visible
    onClose={onClose}
    title="邮箱验证说明"
    titleCenter
    width={480}
    maxWidth="92%"
    singleButton
    confirmText="知道了"
    onConfirm={onClose}
    formContent={
      <div className={styles.guide}>
        <p>{EMAIL_VERIFICATION_TIMELINESS_HINT}</p>
        <dl>
          {EMAIL_VERIFICATION_GUIDE_ITEMS.map(({ status, description }) => (
            <div key={status}>
              <dt>
                <StatusMark status={status} />
              </dt>
              <dd>{description}</dd>
            </div>
          ))}
        </dl>
      </div>
    }
  />
);
