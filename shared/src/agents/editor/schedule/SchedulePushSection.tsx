import { Mail, Plus, Trash2 } from 'lucide-react';
import { useState, type ReactNode } from 'react';
import { IconButton } from '@/design/controls/button';
import { Switch } from '@/design/controls/checkbox';
import { GeneralTextInput } from '@/design/controls/field';
import { WechatMark } from '@/design/icons-product';
import { Loaded } from '@/design/screen';
import { useNavigationContext } from '@/navigation/navigation-context';
import { syncNotifyOnComplete, type AgentScheduleUpdate, type RunNotification } from '../../model/schedule';
import type { ScheduleFormValidation } from '../../model/schedule-validation';
import styles from './schedule.module.css';
import type { AgentSchedulePush } from './use-push-preference';
import { ScheduleEmailRecipientsInput } from './ScheduleEmailRecipientsInput';

const WECOM_BLUE = '#2F7CF6';

interface Props {
  form: AgentScheduleUpdate;
  onChange: (form: AgentScheduleUpdate) => void;
  disabled?: boolean;
  errors: ScheduleFormValidation['fieldErrors'];
  /** Notifications on this phone; undefined on other devices. */
  appPush?: AgentSchedulePush | undefined;
}

/** The channels that receive the results of automatic runs. */
export function SchedulePushSection({ form, onChange, disabled = false, errors, appPush }: Props) {
  const ownEmail = useNavigationContext((state) => state.userInfo?.email ?? '');
  const { notification } = form;
  const [addedChannel, setAddedChannel] = useState('');
  const change = (fields: Partial<RunNotification>) =>
    onChange(syncNotifyOnComplete({ ...form, notification: { ...notification, ...fields } }));
  return (
    <div className={styles.part}>
      <h4>
        结果推送
        {errors.noChannel ? <small role="alert">请至少配置一种推送方式</small> : null}
      </h4>
      {appPush ? (
        <Loaded reading={appPush.reading} name="通知设置">
          {() => (
            <Switch
              label="获客自动运行结果通知"
              checked={appPush.enabled}
              disabled={disabled || appPush.saving}
              onChange={appPush.setEnabled}
            />
          )}
        </Loaded>
      ) : null}
      {notification.notify_email_enabled ? (
        <Channel
          name="邮件推送"
          isNew={addedChannel === 'email'}
          picture={<Mail size={16} aria-hidden />}
          hasError={errors.email}
          disabled={disabled}
          onRemove={() => change({ notify_email_enabled: false, notify_email: null })}
        >
          <ScheduleEmailRecipientsInput
            value={notification.notify_email ?? ''}
            onChange={(notify_email) => change({ notify_email_enabled: true, notify_email })}
            disabled={disabled}
            hasError={errors.email ?? false}
          />
        </Channel>
      ) : null}
      {notification.notify_wecom_enabled ? (
        <Channel
          name="企业微信"
          isNew={addedChannel === 'wecom'}
          picture={<WechatMark size={18} color={WECOM_BLUE} />}
          hasError={errors.wecom}
          disabled={disabled}
          onRemove={() => change({ notify_wecom_enabled: false, notify_wecom_webhook_url: null })}
        >
          <GeneralTextInput
            value={notification.notify_wecom_webhook_url ?? ''}
            onChangeText={(notify_wecom_webhook_url) =>
              change({ notify_wecom_enabled: true, notify_wecom_webhook_url })
            }
            placeholder="Webhook地址"
            accessibilityLabel="Webhook地址"
            keyboardType="url"
            editable={!disabled}
            hasError={errors.wecom ?? false}
          />
        </Channel>
      ) : null}
      {notification.notify_email_enabled ? null : (
        <AddChannelButton
          name="邮件推送"
          hasError={errors.noChannel}
          disabled={disabled}
          onAdd={() => {
            setAddedChannel('email');
            change({ notify_email_enabled: true, notify_email: ownEmail });
          }}
        />
      )}
      {notification.notify_wecom_enabled ? null : (
        <AddChannelButton
          name="企微机器人推送"
          hasError={errors.noChannel}
          disabled={disabled}
          onAdd={() => {
            setAddedChannel('wecom');
            change({ notify_wecom_enabled: true, notify_wecom_webhook_url: '' });
          }}
        />
      )}
    </div>
  );
}

interface ChannelInfo {
  name: string;
  hasError: boolean | undefined;
  disabled: boolean;
}
interface ChannelProps extends ChannelInfo {
  /** Just added, so its field gets the focus. */
  isNew: boolean;
  picture: ReactNode;
  onRemove: () => void;
  children: ReactNode;
}
const focusField = (channel: HTMLElement | null) => channel?.querySelector('input')?.focus();
const Channel = (props: ChannelProps) => (
  <section
    ref={props.isNew ? focusField : null}
    className={styles.channel}
    data-invalid={props.hasError}
    aria-label={props.name}
  >
    <header>
      {props.picture}
      <span>{props.name}</span>
      <IconButton
        Icon={Trash2}
        label={`删除${props.name}`}
        disabled={props.disabled}
        onClick={props.onRemove}
      />
    </header>
    {props.children}
  </section>
);
const AddChannelButton = ({ name, hasError, disabled, onAdd }: ChannelInfo & { onAdd: () => void }) => (
  <button type="button" className={styles.add} data-invalid={hasError} disabled={disabled} onClick={onAdd}>
    <Plus size={16} aria-hidden />
    {name}
  </button>
);
