import { Bell, Mail } from 'lucide-react';
import type { ReactNode } from 'react';
import type { RunNotification } from '@/agents/model/schedule';
import { ScheduleEmailRecipientsInput } from '@/agents/shared-parts';
import { useMessageNotificationPreference } from '@/core/notifications/message-preference';
import { Switch } from '@/design/controls/checkbox';
import { GeneralFormField, GeneralTextInput } from '@/design/controls/field';
import { WechatMark } from '@/design/icons-product';
import { isPureWeb } from '@/platform/platform';
import styles from './execution.module.css';

const WECOM_BLUE = '#2F7CF6';
const WEBHOOK_EXAMPLE = 'https://qyapi.weixin.qq.com/cgi-bin/webhook/send?key=…';

interface ToggleRowProps {
  label: string;
  icon: ReactNode;
  enabled: boolean;
  disabled: boolean;
  onChange: () => void;
}

const ToggleRow = ({ label, icon, enabled, disabled, onChange }: ToggleRowProps) => (
  <div className={styles.toggle} data-on={enabled || undefined} data-disabled={disabled || undefined}>
    {icon}
    <span>{label}</span>
    <Switch size="large" label={label} hidesLabel checked={enabled} disabled={disabled} onChange={onChange} />
  </div>
);

interface NotificationFieldsProps {
  notification: RunNotification;
  onChange: (notification: RunNotification) => void;
  readOnly: boolean;
  emailError: boolean;
  wecomError: boolean;
}

/**
 * Selects how the user is notified. The first switch is a setting of this device and not saved with the assistant.
 */
export function NotificationFields(props: NotificationFieldsProps) {
  const { notification, onChange, readOnly, emailError, wecomError } = props;
  const devicePreference = useMessageNotificationPreference();
  const change = (fields: Partial<RunNotification>) => onChange({ ...notification, ...fields });
  const { notify_email_enabled: isMailEnabled, notify_wecom_enabled: isWecomEnabled } = notification;
  return (
    <GeneralFormField label="通知推送" required readOnly={readOnly}>
      <div className={styles.toggles}>
        <ToggleRow
          label={isPureWeb() ? '浏览器通知' : '应用内通知'}
          icon={<Bell size={18} aria-hidden />}
          enabled={devicePreference.enabled}
          disabled={readOnly}
          onChange={() => void devicePreference.toggle()}
        />
        <div className={styles.channel}>
          <ToggleRow
            label="邮件推送"
            icon={<Mail size={18} aria-hidden />}
            enabled={isMailEnabled}
            disabled={readOnly}
            onChange={() => change({ notify_email_enabled: !isMailEnabled })}
          />
          {isMailEnabled ? (
            <GeneralFormField label="推送邮箱地址" required hasError={emailError} readOnly={readOnly}>
              <ScheduleEmailRecipientsInput
                value={notification.notify_email ?? ''}
                disabled={readOnly}
                hasError={emailError}
                onChange={(notify_email) => change({ notify_email })}
              />
            </GeneralFormField>
          ) : null}
        </div>
        <div className={styles.channel}>
          <ToggleRow
            label="企业微信推送"
            icon={<WechatMark size={18} color={WECOM_BLUE} />}
            enabled={isWecomEnabled}
            disabled={readOnly}
            onChange={() => change({ notify_wecom_enabled: !isWecomEnabled })}
          />
          {isWecomEnabled ? (
            <GeneralFormField label="企业微信 Webhook URL" required hasError={wecomError} readOnly={readOnly}>
              <GeneralTextInput
                value={notification.notify_wecom_webhook_url ?? ''}
                placeholder={WEBHOOK_EXAMPLE}
                keyboardType="url"
                readOnly={readOnly}
                onChangeText={(notify_wecom_webhook_url) => change({ notify_wecom_webhook_url })}
              />
            </GeneralFormField>
          ) : null}
        </div>
      </div>
    </GeneralFormField>
  );
}
