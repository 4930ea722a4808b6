import { useState } from 'react';
import { SILENT_NOTIFICATION } from '@/agents/model/schedule';
import { AuthProvider } from '@/core/auth';
import type { GalleryEntry } from '@/design/gallery-entry';
import type { OutreachScheduleSettings } from '../../model/form';
import { Drawer, useExampleSlots } from '../example-form';
import { OutreachExecutionSection } from './OutreachExecutionSection';
import type { OutreachExecutionSectionProps } from './props';

const Example = ({ width = 860, ...more }: Partial<OutreachExecutionSectionProps> & { width?: number }) => {
  const [{ schedule }, update] = useExampleSlots();
  const [settings, setSettings] = useState<OutreachScheduleSettings>({
    notification: { ...SILENT_NOTIFICATION, notify_email_enabled: true, notify_email: 'a@b.cn' },
  });
  return (
    <AuthProvider>
      <Drawer width={width}>
        <OutreachExecutionSection
          schedule={schedule}
          settings={settings}
          onUpdateSchedule={(change) => update({ schedule: change })}
          onUpdateSettings={setSettings}
          {...more}
        />
      </Drawer>
    </AuthProvider>
  );
};

export default {
  title: '触达助手：执行与通知',
  wide: true,
  states: {
    '宽 860': <Example />,
    '宽 460，有错误': <Example width={460} hasError workdayError workHoursError notificationEmailError />,
    '宽 340': <Example width={340} />,
    只有通知: <Example width={700} hideApprovalCards />,
    只读: <Example readOnly />,
  },
} satisfies GalleryEntry;
