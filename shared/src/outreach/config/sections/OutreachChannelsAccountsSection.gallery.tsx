import { AuthProvider } from '@/core/auth';
import type { GalleryEntry } from '@/design/gallery-entry';
import { toggleItem } from '@/platform/toggle-item';
import { Drawer, useExampleSlots } from '../example-form';
import { OutreachChannelsAccountsSection } from './OutreachChannelsAccountsSection';
import type { OutreachChannelsAccountsSectionProps } from './props';

type ExampleProps = Partial<OutreachChannelsAccountsSectionProps> & { width?: number; channels?: string[] };

const Example = ({ width = 860, channels = ['email'], ...more }: ExampleProps) => {
  const [{ schedule }, update] = useExampleSlots({ schedule: { channels, email_account_id: 1 } });
  return (
    <AuthProvider>
      <Drawer width={width}>
        <OutreachChannelsAccountsSection
          selectedChannels={schedule.channels}
          linkedinOptions={[{ id: 4, label: 'Lin Hai', status: 'OK', occupiedByAgentName: '北美触达助手' }]}
          emailOptions={[{ id: 1, label: 'lin@haichuan.example', status: 'OK' }]}
          linkedinAccountId={schedule.linkedin_account_id}
          emailAccountId={schedule.email_account_id}
          onToggleChannel={(channel) =>
            update({ schedule: { channels: toggleItem(schedule.channels, channel) } })
          }
          onChangeLinkedinAccount={(id) => update({ schedule: { linkedin_account_id: id } })}
          onChangeEmailAccount={(id) => update({ schedule: { email_account_id: id } })}
          {...more}
        />
      </Drawer>
    </AuthProvider>
  );
};

export default {
  title: '触达助手：渠道与账号',
  wide: true,
  states: {
    '宽 860': <Example />,
    '宽 460，有错误': (
      <Example width={460} channels={['email', 'linkedin']} hasError emailError linkedinError />
    ),
    精简布局: <Example width={700} hideAccountSelect />,
    只读: <Example readOnly emailAccountLocked />,
  },
} satisfies GalleryEntry;
