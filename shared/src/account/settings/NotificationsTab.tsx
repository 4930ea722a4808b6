import { useMessageNotificationPreference } from '@/core/notifications/message-preference';
import { Switch } from '@/design/controls/checkbox';
import styles from './settings.module.css';

export function NotificationsTab() {
  const { enabled, toggle } = useMessageNotificationPreference();
  return (
    <section className={styles.choice} data-on={enabled || undefined}>
      <span>消息通知</span>
      <Switch size="large" label="消息通知" hidesLabel checked={enabled} onChange={toggle} />
      <p>开启后，对话回复完成时可通过系统通知提醒（前台也会展示）。</p>
    </section>
  );
}
