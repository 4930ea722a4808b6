import { useEffect, useState } from 'react';
import { usePushPreference, type PushPreference } from '@/agents/calls/push-preferences';
import { Switch } from '@/design/controls/checkbox';
import { ContentCard, Loaded } from '@/design/screen';
import { nativeServices } from '@/platform/native-services';
import {
  isNotificationPermissionGranted,
  openAppNotificationSettings,
  registerDevicePushTokenIfPossible,
} from '@/platform/notifications';
import { backToMenu, PhonePage, type PhonePageProps } from './PhonePage';
import styles from './phone-page.module.css';

const LABELS: Readonly<Record<PushPreference, string>> = {
  agent_schedule_result_enabled: '获客定时任务结果通知',
};

/**
 * Whether the phone allows notifications. Checked again on return, as the user may have changed it in the system
 * settings.
 */
function useIsPermitted(): boolean {
  const [isPermitted, setPermitted] = useState(true);
  useEffect(() => {
    let wasPermitted = false;
    const check = async () => {
      const current = await isNotificationPermissionGranted();
      const isNew = current && !wasPermitted;
      wasPermitted = current;
      setPermitted(current);
      if (isNew) await registerDevicePushTokenIfPossible();
    };
    const onVisibilityChange = () => {
      if (!document.hidden) void check();
    };
    void check();
    document.addEventListener('visibilitychange', onVisibilityChange);
    return () => document.removeEventListener('visibilitychange', onVisibilityChange);
  }, []);
  return isPermitted;
}

function PushSwitch({ name }: { name: PushPreference }) {
  const { reading, enabled, saving, save } = usePushPreference(name);
  return (
    <Loaded reading={reading} name="通知设置">
      {() => (
        <Switch
          className={styles.choice}
          label={LABELS[name]}
          checked={enabled}
          disabled={saving}
          onChange={(isOn) => void save(isOn)}
        />
      )}
    </Loaded>
  );
}

export default function MobileNotificationSettingsPage({ navigation }: PhonePageProps) {
  const isPermitted = useIsPermitted();
  // Browsers have no such settings to open.
  const canOpenSettings = !isPermitted && nativeServices().push?.openSettings !== undefined;
  return (
    <PhonePage title="通知设置" goBack={backToMenu(navigation)}>
      {canOpenSettings ? (
        <ContentCard>
          <Switch
            className={styles.choice}
            label="接收消息通知"
            checked={false}
            onChange={() => void openAppNotificationSettings()}
          />
        </ContentCard>
      ) : null}
      <ContentCard title="通知内容">
        {(Object.keys(LABELS) as PushPreference[]).map((name) => (
          <PushSwitch key={name} name={name} />
        ))}
      </ContentCard>
    </PhonePage>
  );
}
