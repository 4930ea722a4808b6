import { GeneralModal } from '@/design/controls/modal';
import { ImapAccountsSection } from '@/outreach/slots';
import type { ProfileSettingsModalProps } from '../slots';
import { dialogPlaceholder } from '../slot-placeholder';

const Coming = dialogPlaceholder<ProfileSettingsModalProps>('设置', ({ open, onOpenChange }) => ({
  visible: open,
  onClose: () => onOpenChange(false),
}));

/** Until the settings come: their one page that other screens need already. */
export const ProfileDialogUntilSettings = (props: ProfileSettingsModalProps) =>
  props.initialTab === 'outreachAccounts' ? (
    <GeneralModal
      visible={props.open}
      onClose={() => props.onOpenChange(false)}
      title="触达账号配置"
      width={640}
      showButton={false}
      formContent={<ImapAccountsSection />}
    />
  ) : (
    <Coming {...props} />
  );
